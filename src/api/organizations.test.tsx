import { act, renderHook } from '@testing-library/react-native';
import { FakeService } from '../../tests/unit/FakeService';
import { setApiToken } from './apiClient';
import { apiGetOrganizations, clearBrandingCache, fetchPublicBranding } from './organizations';
import { clearOrgBrandCache, useOrgBranding } from './useOrgBranding';

const ORGANIZATIONS = 'GET /organizations';
const PNG = 'data:image/png;base64,AA==';
const HUGE = Buffer.from('89504e470d0a1a0a0000000d494844520000ffff0000ffff', 'hex');
const settle = () => act(async () => undefined);
const organization = (id: string, members = {}) => ({
  role: 'viewer',
  organization: { id, name: id, ...members },
});

let service: FakeService;

beforeEach(() => {
  service = new FakeService();
  clearBrandingCache();
  clearOrgBrandCache();
  signIn('first');
});

function signIn(token: string) {
  setApiToken(null);
  setApiToken(token);
}

test.each([
  [PNG, PNG],
  ['data:image/gif;base64,AA==', null],
  ['https://example.org/logo.png', null],
  ['data:image/png;base64,?', null],
  [`data:image/png;base64,${HUGE.toString('base64')}`, null],
])('the logo %s is shown as %p', async (logo, expected) => {
  const body = { name: 'Org', logo, colorPrimary: '#123456' };
  service.on('GET /organizations/a%2Fb/branding-public', { status: 200, body });
  const branding = { name: 'Org', logo: expected, colorPrimary: '#123456', colorSecondary: null };
  expect(await fetchPublicBranding('a/b')).toEqual(branding);
});

test('whoever is in no organisation has none, also if the service says so without a word', async () => {
  service.on(ORGANIZATIONS, { status: 204 });
  expect(await apiGetOrganizations()).toEqual([]);
  service.on(ORGANIZATIONS, { status: 200, body: { error: 'busy' } });
  await expect(apiGetOrganizations()).rejects.toThrow();
});

test('one request serves every reader of an organisation, and a failure is not remembered', async () => {
  service.on('GET /organizations/a/branding-public', { status: 500 });
  expect(await Promise.all([fetchPublicBranding('a'), fetchPublicBranding('a')])).toEqual([
    null,
    null,
  ]);
  expect(service.calls).toHaveLength(1);
  service.on('GET /organizations/a/branding-public', { status: 200, body: { logo: PNG } });
  expect(await fetchPublicBranding('a')).toMatchObject({ logo: PNG });
  await fetchPublicBranding('a');
  expect(service.calls).toHaveLength(2);
  clearBrandingCache();
  await fetchPublicBranding('a');
  expect(service.calls).toHaveLength(3);
});

test('shows the first organisation that has branding, and asks once for every screen', async () => {
  const branded = organization('b', { brandingColorPrimary: '#123456' });
  service.on(ORGANIZATIONS, { status: 200, body: [organization('a'), branded] });
  service.on('GET /organizations/b/branding-public', 'unreachable');
  const { result } = await renderHook(useOrgBranding);
  await settle();
  expect(result.current).toEqual({ name: 'b', logo: null, colorPrimary: '#123456' });
  expect((await renderHook(useOrgBranding)).result.current).toEqual(result.current);
  expect(service.calls).toHaveLength(2);
});

test('branding that arrives after a sign-out is not shown to the next user', async () => {
  await renderHook(useOrgBranding);
  const late = service.last(ORGANIZATIONS);
  signIn('second');
  const { result } = await renderHook(useOrgBranding);
  const own = service.last(ORGANIZATIONS);
  late.answer({ status: 200, body: [organization('theirs', { hasBrandingLogo: true })] });
  service.on('GET /organizations/theirs/branding-public', { status: 200, body: { logo: PNG } });
  await settle();
  expect(result.current).toBeNull();
  own.answer({ status: 200, body: [] });
  await settle();
  expect((await renderHook(useOrgBranding)).result.current).toBeNull();
});
