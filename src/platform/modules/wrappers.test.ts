// The wrappers of the app's own native modules, over modules that are missing, broken or odd.

type Method = (...values: unknown[]) => unknown;

/** The wrappers as the app loads them on a phone whose modules all do `method`, but for one. */
function load(method: Method | null, lacking?: string) {
  jest.resetModules();
  if (method) {
    const native = '../../../tests/unit/native/nativeOwn';
    jest
      .requireActual<typeof import('../../../tests/unit/native/nativeOwn')>(native)
      .offerOwnModules((name) => (name === lacking ? undefined : method));
  }
  return {
    ...jest.requireActual<typeof import('../notifications/ChatNotifications')>(
      '../notifications/ChatNotifications',
    ),
    ...jest.requireActual<typeof import('../input/HardwareInput')>('../input/HardwareInput'),
    ...jest.requireActual<typeof import('../sound/MicMute')>('../sound/MicMute'),
    ...jest.requireActual<typeof import('../input/RemoteControl')>('../input/RemoteControl'),
    ...jest.requireActual<typeof import('../window/ScreenPrivacy')>('../window/ScreenPrivacy'),
    ...jest.requireActual<typeof import('../capture/ScreenRecord')>('../capture/ScreenRecord'),
    ...jest.requireActual<typeof import('../window/WatermarkOverlay')>(
      '../window/WatermarkOverlay',
    ),
    ...jest.requireActual<typeof import('../sound/ZqrAudio')>('../sound/ZqrAudio'),
    ...jest.requireActual<typeof import('../capture/ZqrTorch')>('../capture/ZqrTorch'),
  };
}

const all = (answer: unknown, names: string) =>
  Object.fromEntries(names.split(/\s+/).map((name) => [name, answer]));
const SUBSCRIPTION = { remove: expect.any(Function) };

/** What each operation gives when its module has nothing sensible to say. */
const NEUTRAL = {
  ChatNotifications: {
    ...all(undefined, 'setup requestOverlayPermission dismissAll'),
    ...all(false, 'needsOverlayPermission notify openComposer'),
    addReplyListener: SUBSCRIPTION,
  },
  HardwareInput: {
    setKeyboardCapture: undefined,
    getInputState: { hasKeyboard: false, hasMouse: false },
    ...all(expect.any(Function), 'onKey onMouse onDevices'),
  },
  MicMute: all(false, 'setMuted isInstalled'),
  RemoteControl: {
    ...all(false, 'isServiceEnabled isServiceConnected isImeEnabled isImeSelected'),
    ...all(false, 'rememberAndSwitchToZqrIme restorePreviousIme'),
    ...all(undefined, 'tap longPress swipe scroll globalAction volumeUp volumeDown volumeMute'),
    ...all(undefined, 'typeText deleteBackward pressEnter showImePicker openImeSettings'),
    openAccessibilitySettings: undefined,
    getScreenSize: null,
  },
  ScreenPrivacy: all(
    false,
    'isWriteSettingsGranted requestWriteSettings setMasked restoreIfNeeded',
  ),
  ScreenRecord: {
    ...all(false, 'start setHostKeepAlive setHostCapturePaused'),
    ...all(null, 'stop screenshot isHostCaptureAlive'),
    ...all(undefined, 'setKeyboardOverlay forceShowKeyboard forceHideKeyboard setSpeakerphoneOn'),
    ...all(undefined, 'setKeepScreenOn showResumeNotification cancelResumeNotification'),
    getImeInsetHeight: 0,
    onHostHeartbeat: SUBSCRIPTION,
  },
  WatermarkOverlay: all(false, 'setIdentity clear'),
  ZqrAudio: {
    ...all(false, 'isCaptureAvailable startCapture startPlayer'),
    ...all(undefined, 'stopCapture writePacket stopPlayer'),
    isAvailable: true,
    addPacketListener: SUBSCRIPTION,
  },
  ZqrTorch: {
    setTorch: { applied: false, reason: 'native_error' },
    isTorchAvailable: false,
  },
};

async function answerOf(name: string, operation: Method): Promise<unknown> {
  return /^(on|add)[A-Z]/.test(name) ? operation(() => {}) : operation(1, 2, 3, 4, 5);
}

async function answersOf(wrapper: object): Promise<object> {
  const operations = Object.entries(wrapper).filter(([, member]) => typeof member === 'function');
  const answers = operations.map(async ([name, operation]) => [
    name,
    await answerOf(name, operation),
  ]);
  return Object.fromEntries(await Promise.all(answers));
}

test.each<[string, Method | null, object]>([
  [
    'are missing',
    null,
    {
      // The microphone's own tracks are silenced in its place.
      MicMute: all(true, 'setMuted isInstalled'),
      ZqrAudio: { ...NEUTRAL.ZqrAudio, isAvailable: false, addPacketListener: null },
      ZqrTorch: { ...NEUTRAL.ZqrTorch, setTorch: { applied: false, reason: 'no_module' } },
    },
  ],
  ['give nothing', () => undefined, {}],
  ['answer with null', async () => null, {}],
  ['answer with something else', async () => ({ width: '9', applied: 1, hasMouse: 'yes' }), {}],
  ['refuse', () => Promise.reject(new Error('refused')), {}],
  [
    'break',
    () => {
      throw new Error('broken');
    },
    {},
  ],
])('from modules that %s, every operation has its neutral answer', async (_how, method, but) => {
  const wrappers = Object.entries(load(method));
  const answers = wrappers.map(async ([name, wrapper]) => [name, await answersOf(wrapper)]);
  expect(Object.fromEntries(await Promise.all(answers))).toEqual({ ...NEUTRAL, ...but });
});

test.each<[object, object]>([
  [{ uri: 'content://1' }, { uri: 'content://1', name: null }],
  [{ name: 'a.mp4' }, { uri: null, name: 'a.mp4' }],
])('a film saved as %j is found', async (answer, saved) => {
  expect(await load(async () => answer).ScreenRecord.stop()).toEqual(saved);
});

test('a light that refuses says why, and an older module whether its service is switched on', async () => {
  const refusal = { applied: false, reason: 'no_flash' };
  expect(await load(async () => refusal).ZqrTorch.setTorch('track', true)).toEqual(refusal);
  const { RemoteControl } = load(async () => true, 'isServiceConnected');
  expect(await RemoteControl.isServiceConnected()).toBe(true);
});

test('a module that sends nothing until somebody listens is told so, and when nobody does any more', () => {
  const calls: unknown[][] = [];
  const { ChatNotifications, ZqrAudio } = load((...values) => void calls.push(values));
  const sounds = ZqrAudio.addPacketListener(() => {});
  const replies = ChatNotifications.addReplyListener(() => {});
  expect(calls.splice(0)).toEqual([['ZqrAudioPacket'], ['reply']]);
  sounds?.remove();
  replies.remove();
  expect(calls).toEqual([[1], [1]]);
});

test.each([
  ['a bare text', 'YQ==', ['YQ==']],
  ['a text in an object', { packet: 'YQ==' }, ['YQ==']],
  ['nothing', undefined, []],
  ['null', null, []],
  ['a number', 7, []],
])('an event that brings %s is heard as what it is, or not at all', (_what, payload, heard) => {
  const { ChatNotifications, HardwareInput, ZqrAudio } = load(() => undefined);
  const { DeviceEventEmitter } = jest.requireActual<typeof import('react-native')>('react-native');
  const packets: string[] = [];
  const replies: string[] = [];
  const keys = jest.fn();
  const devices = jest.fn();
  const subscriptions = [
    ZqrAudio.addPacketListener((packet) => packets.push(packet)),
    ChatNotifications.addReplyListener((text) => replies.push(text)),
  ];
  HardwareInput.onKey(keys);
  HardwareInput.onMouse(keys);
  HardwareInput.onDevices(devices);
  const events = ['ZqrAudioPacket', 'reply', 'ZQRHardwareKey', 'ZQRHardwareMouse'];
  for (const name of events) DeviceEventEmitter.emit(name, payload);
  DeviceEventEmitter.emit('ZQRHardwareInputDevices', payload);
  for (const subscription of subscriptions) subscription?.remove();
  for (const name of events) DeviceEventEmitter.emit(name, payload);
  expect([packets, replies]).toEqual([heard, heard]);
  expect(keys).not.toHaveBeenCalled();
  expect(devices).toHaveBeenCalledWith({ hasKeyboard: false, hasMouse: false });
});
