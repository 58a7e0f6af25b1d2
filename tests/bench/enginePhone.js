// What Android puts into its JavaScript engine before the app's bundle, as far as phoneThread.phone.ts needs it:
// native modules that are there and answer nothing.
(() => {
  function nothing() {}
  const answers = {
    PlatformConstants: { reactNativeVersion: { major: 0, minor: 88, patch: 2 } },
    DeviceInfo: { Dimensions: { window: { scale: 3 }, screen: { scale: 3 } } },
  };
  const quiet = (known = {}) =>
    new Proxy(known, {
      get: (_, name) => (name in known || name === 'then' ? known[name] : nothing),
    });
  const modules = {};
  const find = (name) => {
    if (!(name in modules)) modules[name] = quiet({ getConstants: () => answers[name] ?? {} });
    return modules[name];
  };
  const found = new Proxy({}, { get: (_, name) => find(name) });
  const { setImmediate: endTurn, TextDecoder, TextEncoder } = globalThis;
  const [decoder, encoder] = [new TextDecoder(), new TextEncoder()];
  Object.assign(globalThis, {
    phone: {
      endTurn,
      modules,
      quiet,
      /** What it costs to bring a text from Java, and to hand one over. */
      bring: (letters) => decoder.decode(letters),
      handOver: (text) => encoder.encode(text),
    },
    global: globalThis,
    window: globalThis,
    console: undefined,
    performance: undefined,
    nativePerformanceNow: () => Date.now(),
    nativeLoggingHook: (text, level) => level > 1 && print(text),
    RN$Bridgeless: true,
    RN$registerCallableModule: nothing,
    __turboModuleProxy: find,
    nativeModuleProxy: found,
    nativeFabricUIManager: quiet(),
    expo: {
      EventEmitter: nothing,
      NativeModule: nothing,
      SharedObject: nothing,
      SharedRef: nothing,
      modules: found,
    },
  });
})();
