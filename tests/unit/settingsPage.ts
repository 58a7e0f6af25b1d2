// The settings page inside the whole app, for an account that owns two organisations. Call `holdClock`.
import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { type FakeService, ok } from './FakeService';
import { press, settle, signIn, startApp } from './wholeApp';

export const owner = (name: string) => ({ role: 'owner', organization: { id: name, name } });

/**
 * Keyed by method and path, as in "GET /auth/me"; 'held' leaves a call without a prepared answer,
 * so that a test can give it later through `answer`.
 */
type Answers = Record<string, Parameters<FakeService['on']>[1] | 'held'>;

const USUAL: Answers = {
  'GET /auth/me': ok({ email: 'robin@example.org' }),
  'GET /auth/2fa/status': ok({ enabled: false }),
  'GET /organizations': ok([owner('North'), owner('South')]),
  'GET /organizations/North/branding-public': ok({}),
  'GET /organizations/South/branding-public': ok({ colorPrimary: '#111111' }),
  'GET /assistant/llm-providers': ok({ providers: [] }),
  'GET /assistant/organizations/North/llm-config': ok({ hasKey: false }),
  'GET /assistant/organizations/South/llm-config': ok({ hasKey: false }),
  'POST /auth/logout': ok(),
};

export async function openSettings(answers: Answers = {}): Promise<FakeService> {
  // Forgets listeners from earlier tests, because `comeBack` calls whatever this mock has
  // recorded.
  jest.mocked(AppState.addEventListener).mockClear();
  const service = await startApp();
  // The test's own entries come last and win: 'held' for "GET /organizations" also takes away the
  // usual answer.
  for (const [call, answer] of Object.entries({ ...USUAL, ...answers })) {
    if (answer !== 'held') service.on(call, answer);
  }
  await signIn();
  await press('Settings');
  return service;
}

/**
 * Counts on across the tests of a file, so two returns give different tokens: "new1", then "new2".
 */
let renewals = 0;

/** Back from another app or a picker, which gives the session a new token. */
export async function comeBack(service: FakeService): Promise<void> {
  renewals += 1;
  service.on('POST /auth/refresh', ok({ accessToken: `new${renewals}`, refreshToken: 'r' }));
  // The handler is the second argument of a recorded `addEventListener` call; `openSettings` must
  // have run for the app's own to be here.
  const listeners = jest.mocked(AppState.addEventListener).mock.calls.map(([, heard]) => heard);
  await act(() => {
    for (const heard of listeners) heard('active');
  });
  await settle();
}

/** Answers the newest such call, which has waited. */
export async function answer(service: FakeService, call: string, body: unknown): Promise<void> {
  service.last(call).answer(ok(body));
  await settle();
}

export function section(name: string) {
  // Headings are matched in capitals: "Security" looks for "SECURITY". A missing or repeated
  // heading throws.
  const heading = screen.getByRole('heading', { name: name.toUpperCase() });
  return within(heading.parent ?? heading);
}
/**
 * Throws unless exactly one button matches, whereas `shows` accepts none or several texts.
 */
export const button = (name: string) => screen.getByRole('button', { name });
export const shows = (text: string | RegExp) => screen.queryAllByText(text).length > 0;

export async function type(label: string, text: string): Promise<void> {
  await fireEvent.changeText(screen.getByLabelText(label), text);
}

/**
 * For a button name that may occur in several sections: the search stays within the parent of this
 * section's heading.
 */
export async function pressIn(sectionName: string, name: string): Promise<void> {
  await fireEvent.press(section(sectionName).getByRole('button', { name }));
  await settle();
}
