// A phone that has the app's own native modules, for tests that import this before the app. Every method
// is noted; one that is asked answers what the test has set for its name.
import { offerOwnModules } from './native/nativeOwn';

const fresh = () => {
  const answers: Record<string, unknown> = {
    getInputState: { hasKeyboard: false, hasMouse: false },
    needsOverlayPermission: false,
    setTorch: { applied: true },
  };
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

offerOwnModules((name, isAsked) => (...values) => {
  ownModules.calls.push([name, ...values].join(' '));
  if (!isAsked) return undefined;
  const answer = ownModules.answers[name] ?? true;
  return name === 'moveTaskToBack' ? answer : Promise.resolve(answer);
});
