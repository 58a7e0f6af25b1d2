// In place of the way to the app's own native modules: a phone that has those of a host. Every method
// is noted, and answers what the test has set for its name.
const HOST_MODULES = [
  'RemoteControl',
  'ScreenPrivacy',
  'ScreenRecord',
  'WatermarkOverlay',
  'ZqrAppTask',
  'ZqrAudio',
  'ZqrTorch',
];

const fresh = () => {
  const answers: Record<string, unknown> = { setTorch: { applied: true } };
  return { answers, calls: [] as string[], seen: 0 };
};

/** A method without an answer says yes. */
export const ownModules = fresh();
beforeEach(() => void Object.assign(ownModules, fresh()));

/** The calls of these methods since the last look. */
export function asked(...methods: string[]): string[] {
  const calls = ownModules.calls.slice(ownModules.seen);
  ownModules.seen = ownModules.calls.length;
  return calls.filter((call) => methods.includes(call.split(' ')[0] ?? ''));
}

const methodOf =
  (_module: object, method: string) =>
  (...values: unknown[]) => {
    if (method === 'addListener') return { remove() {} };
    ownModules.calls.push([method, ...values].join(' '));
    const answer = ownModules.answers[method] ?? true;
    return method === 'moveTaskToBack' ? answer : Promise.resolve(answer);
  };

export function nativeModule(name: string): object | null {
  return HOST_MODULES.includes(name) ? new Proxy({}, { get: methodOf }) : null;
}

export const onDeviceEvent = () => () => {};
