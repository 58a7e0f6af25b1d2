// What a page fetches for its first screen, read from the source maps of the scripts that it asks for.
import type { Page } from '@playwright/test';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { expect, expectSignedIn, expectSignedOut, sendSignIn, test } from './journey.ts';

type SourceMap = { sources?: string[]; sections?: { map: SourceMap }[] };

const sourcesOf = ({ sources = [], sections = [] }: SourceMap): string[] => [
  ...sources,
  ...sections.flatMap(({ map }) => sourcesOf(map)),
];

/** Gives the way to ask which files of some folders the page has fetched so far. */
function watchCode(page: Page): (folders: RegExp) => Promise<string[]> {
  const scripts: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('.js')) scripts.push(request.url());
  });
  return async (folders) => {
    const maps = await page.evaluate(
      (all) => Promise.all(all.map(async (url) => (await fetch(`${url}.map`)).json())),
      scripts,
    );
    return maps
      .flatMap(sourcesOf)
      .filter((file) => folders.test(file))
      .sort();
  };
}

test('the sign-in screen and the device list come without session, host, files and tools', async ({
  page,
}) => {
  // The host's own code hangs on `RunningHost`. What tells the list that nothing is shared may come.
  const heavy =
    /^\/src\/(session|webrtc|files|tools|host\/RunningHost)\b|\/(browserModules|disk)\.web/;
  const fetched = watchCode(page);
  await page.goto('/');
  await expectSignedOut(page);
  expect(await fetched(heavy)).toEqual([]);

  await sendSignIn(page, TECHNICIAN);
  await expectSignedIn(page);
  await expect(page.getByRole('button', { name: /^Lab computer/ })).toBeVisible();
  expect(await fetched(heavy)).toEqual([]);
});

test('the quick-support edition comes with the host, and without session and tools', async ({
  anotherPhone,
}) => {
  const page = await anotherPhone('quick-support');
  const fetched = watchCode(page);
  await page.goto('/');
  await expect(page.getByText('Waiting for the technician…')).toBeVisible();
  expect(await fetched(/GuestHostScreen/)).toHaveLength(1);
  expect(await fetched(/^\/src\/(session|files\/panel|tools)\//)).toEqual([]);
});
