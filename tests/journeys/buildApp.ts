// Before the first journey: brings both editions of the app up to date with what was edited, and finds
// the browser.
import { createRequire } from 'node:module';

const { EDITIONS, bundle, findBrowser } = createRequire(import.meta.url)('../../tools/prepare.cjs');

export default async function buildApp(): Promise<void> {
  process.env.TRESOLVA_BROWSER = await findBrowser();
  console.log('Building what has changed …');
  const builds = await Promise.all(EDITIONS.map((edition: string) => bundle(edition, 'web')));
  const failed = builds.find(({ ok }) => !ok);
  if (failed) throw new Error(`The app could not be built.\n\n${failed.output}`);
}
