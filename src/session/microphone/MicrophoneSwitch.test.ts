import { MicrophoneSwitch } from './MicrophoneSwitch';

/** A switch in a connected session, whose every effect is written down in its order. */
function connectedSwitch() {
  const log: string[] = [];
  const device = { inFront: true, allowed: true, starts: true, whileStarting: () => {} };
  const microphone = new MicrophoneSwitch({
    askPermission: async () => device.allowed,
    mute: async (muted) => log.push(muted ? 'mute' : 'unmute') > 0,
    isAppInFront: () => device.inFront,
    vibrate: () => {},
  });
  microphone.setSession({
    setMicEnabled: async (on) => {
      log.push(on ? 'capture' : 'release');
      if (on) device.whileStarting();
      return !on || device.starts;
    },
    sendMicState: (on) => log.push(`tell ${on}`) > 0,
  });
  return { microphone, device, log };
}

test('on: captured before it is unmuted; off: muted before it is released', async () => {
  const { microphone, log } = connectedSwitch();
  expect(await microphone.toggle()).toBeNull();
  expect(microphone.isOn.get()).toBe(true);
  expect(log.splice(0)).toEqual(['capture', 'unmute', 'tell true']);
  await microphone.toggle();
  expect(microphone.isOn.get()).toBe(false);
  expect(log).toEqual(['mute', 'release', 'tell false']);
});

type Device = Partial<ReturnType<typeof connectedSwitch>['device']>;

test.each<[string, Device, ((microphone: MicrophoneSwitch) => void)?]>([
  ['permission is refused', { allowed: false }],
  ['there is no microphone', { starts: false }],
  ['the app is not in front', { inFront: false }],
  ['the app leaves the front while it starts', {}, (microphone) => microphone.silence()],
  ['the link drops while it starts', {}, (microphone) => microphone.setSession(null)],
])('it stays mute when %s', async (_what, circumstances, meanwhile = () => {}) => {
  const { microphone, device, log } = connectedSwitch();
  Object.assign(device, circumstances, { whileStarting: () => meanwhile(microphone) });
  expect(await microphone.toggle()).toBe(device.allowed ? 'session.micError' : 'session.micDenied');
  expect(microphone.isOn.get()).toBe(false);
  expect(log).not.toContain('unmute');
  expect(log).not.toContain('tell true');
  // What was captured is let go of.
  const count = (entry: string) => log.filter((logged) => logged === entry).length;
  expect(count('release')).toBe(device.starts ? count('capture') : 0);
});

test('two quick presses are one, and silence lasts until the next press', async () => {
  const { microphone, log } = connectedSwitch();
  await Promise.all([microphone.toggle(), microphone.toggle()]);
  expect(microphone.isOn.get()).toBe(true);
  microphone.silence();
  expect(microphone.isOn.get()).toBe(false);
  expect(log.at(-1)).toBe('mute');
  await microphone.toggle();
  expect(microphone.isOn.get()).toBe(true);
});
