// `npm test`: everything that must hold before a change lands, from a fresh clone on.
'use strict';

/**
 * Runs the checks in order through step(), which ends the process with code 1 at the first
 * failure, so later ones never start. The browser is sought before them all, though only the
 * journeys receive it.
 */
const { EDITIONS, run, installPackages, findBrowser, bundle } = require('./prepare.cjs');

/**
 * Takes functions, not promises, so that the clock starts before the work; works of one step run
 * side by side and all finish before a failure is reported.
 */
async function step(name, ...works) {
  const began = Date.now();
  const results = await Promise.all(works.map((work) => work()));
  const failed = results.filter((result) => !result.ok);
  const seconds = ((Date.now() - began) / 1000).toFixed(1);
  console.log(`${failed.length > 0 ? '✗' : '✓'} ${name} (${seconds} s)`);
  // A loud command that ran has already printed, so its output is empty here.
  for (const { output } of failed) console.log(`\n${output || ''}\n`);
  if (failed.length > 0) process.exit(1);
}

const script = (name, options) => () => run('npm', ['run', '--silent', name], options);

async function test() {
  await installPackages();
  const browser = await findBrowser();
  await step('format and lint', script('lint'));
  await step('types', script('types'));
  await step('unit tests', script('unit', { loud: true }));
  await step('tests of the lab', script('lab', { loud: true }));
  for (const edition of EDITIONS) {
    await step(
      `bundles of the ${edition} edition`,
      () => bundle(edition, 'web'),
      () => bundle(edition, 'android'),
    );
  }
  await step('the Android project', () => run('node', ['--test', 'tools/androidProject.test.ts']));
  await step('journeys', script('journeys', { loud: true, env: { TRESOLVA_BROWSER: browser } }));
}

test();
