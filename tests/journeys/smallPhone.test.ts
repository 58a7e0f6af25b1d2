import { expect, signIn, test } from './journey.ts';

test.use({ viewport: { width: 360, height: 640 } });

test('under two banners a small phone still reaches its machines', async ({ lab, page }) => {
  const release = { platform: 'mobile', variant: 'main', latest: '9.0.0', minimum: '1.0.0' };
  lab.hands.next('GET', '/releases/latest', { json: { ...release, url: 'https://example.org' } });
  lab.hands.next('GET', '/organizations', {
    status: 403,
    json: { code: 'SECOND_FACTOR_REQUIRED' },
  });
  await signIn(page);
  await expect(page.getByRole('status').filter({ has: page.getByRole('button') })).toHaveCount(2);
  for (const name of [/^PC 2 /, /^Connect$/]) {
    const button = page.getByRole('button', { name });
    await button.scrollIntoViewIfNeeded();
    await expect(button).toBeInViewport({ ratio: 0.5 });
  }
});
