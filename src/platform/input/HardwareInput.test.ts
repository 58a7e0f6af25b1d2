import type { MicMute as Mute } from '../sound/MicMute';
import type { HardwareInput as Input } from './HardwareInput';

function load(native: object | null): { input: typeof Input; mute: typeof Mute } {
  jest.resetModules();
  jest.doMock('../modules/nativeModule', () => ({
    nativeModule: () => native,
    onDeviceEvent: jest.fn(),
  }));
  return {
    input: require('./HardwareInput').HardwareInput,
    mute: require('../sound/MicMute').MicMute,
  };
}

const broken = () => Promise.reject(new Error('no such device'));

test.each([
  ['missing', null],
  [
    'failing',
    {
      getInputState: broken,
      setKeyboardCapture: broken,
      setMuted: broken,
      isInstalled: broken,
    },
  ],
])('a %s native part means: nothing attached, no error', async (_what, native) => {
  const { input, mute } = load(native);
  expect(input.isAvailable).toBe(native !== null);
  input.setKeyboardCapture(true);
  expect(await input.getInputState()).toEqual({ hasKeyboard: false, hasMouse: false });
  // Only a missing mute is replaced: one that fails is not to be trusted.
  const works = native === null;
  expect([await mute.setMuted(true), await mute.isInstalled()]).toEqual([works, works]);
});
