// The wrappers of the host's native modules, over modules that are missing, broken or odd.

function load(native: object | null) {
  jest.resetModules();
  jest.doMock('./nativeModule', () => ({
    nativeModule: () => native,
    onDeviceEvent: () => () => {},
  }));
  return {
    ...jest.requireActual<typeof import('../input/RemoteControl')>('../input/RemoteControl'),
    ...jest.requireActual<typeof import('../capture/ScreenRecord')>('../capture/ScreenRecord'),
    ...jest.requireActual<typeof import('../capture/ZqrTorch')>('../capture/ZqrTorch'),
    ...jest.requireActual<typeof import('../sound/ZqrAudio')>('../sound/ZqrAudio'),
    ...jest.requireActual<typeof import('../window/ScreenPrivacy')>('../window/ScreenPrivacy'),
    ...jest.requireActual<typeof import('../window/WatermarkOverlay')>(
      '../window/WatermarkOverlay',
    ),
  };
}

test.each([
  ['are missing', null, 'no_module'],
  ['lack every method', {}, 'native_error'],
  ['fail', new Proxy({}, { get: () => () => Promise.reject(new Error('broken')) }), 'native_error'],
])('modules that %s answer neutrally', async (_how, native, reason) => {
  const { RemoteControl, ScreenRecord, ZqrTorch, ZqrAudio, ScreenPrivacy, WatermarkOverlay } =
    load(native);
  RemoteControl.tap(1, 2);
  ScreenRecord.onHostHeartbeat(() => {}).remove();
  await Promise.all([ScreenRecord.setKeepScreenOn(true), ZqrAudio.stopCapture()]);
  const noes = await Promise.all([
    RemoteControl.isServiceConnected(),
    RemoteControl.rememberAndSwitchToZqrIme(),
    ScreenRecord.setHostKeepAlive(true),
    ScreenRecord.setHostCapturePaused(true),
    ScreenPrivacy.setMasked(true),
    WatermarkOverlay.setIdentity('A'),
    ZqrAudio.startCapture(),
    ZqrTorch.isTorchAvailable('track'),
  ]);
  expect(noes).toEqual(Array(8).fill(false));
  expect(await RemoteControl.getScreenSize()).toBeNull();
  expect(await ScreenRecord.isHostCaptureAlive()).toBeNull();
  expect(await ZqrTorch.setTorch('track', true)).toEqual({ applied: false, reason });
});

test('an older module says whether its service is switched on, and only known reasons pass', async () => {
  const { RemoteControl, ZqrTorch } = load({
    isServiceEnabled: async () => true,
    setTorch: async (reason: string) => ({ applied: 'yes', reason }),
  });
  expect(await RemoteControl.isServiceConnected()).toBe(true);
  expect(await ZqrTorch.setTorch('no_flash', true)).toEqual({ applied: false, reason: 'no_flash' });
  expect(await ZqrTorch.setTorch('odd', true)).toEqual({ applied: false, reason: 'native_error' });
});
