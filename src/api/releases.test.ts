import { FakeService } from '../../tests/unit/FakeService';
import { fetchLatestRelease } from './releases';

let service: FakeService;
beforeEach(() => {
  jest.useFakeTimers();
  service = new FakeService();
});

const release = {
  platform: 'mobile',
  variant: 'main',
  latest: '1.5.0',
  minimum: '1.4.0',
  url: 'HTTPS://example.org/app.apk',
};

test.each([
  ['as it should be', release, true],
  ['of the other edition', { ...release, variant: 'quicksupport' }, false],
  ['of another platform', { ...release, platform: 'desktop' }, false],
  ['in the store', { ...release, url: 'market://details?id=x' }, false],
  ['with a blank in its address', { ...release, url: 'https://example.org/a b' }, false],
  ['without a minimum', { ...release, minimum: null }, false],
  ['that is no JSON', '<html>', false],
])('the latest release, %s', async (_name, body, accepted) => {
  service.on('GET /releases/latest?platform=mobile&variant=main', { status: 200, body });
  const { latest, minimum, url } = release;
  expect(await fetchLatestRelease()).toEqual(accepted ? { latest, minimum, url } : null);
  expect(service.requests[0]?.bearer).toBeNull();
});

test('the latest release is not waited for longer than eight seconds', async () => {
  const found = fetchLatestRelease();
  await jest.advanceTimersByTimeAsync(8000);
  expect(await found).toBeNull();
});
