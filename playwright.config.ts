import { defineConfig } from '@playwright/test';

// `npm test` finds the browser; a bare run takes Debian's.
const executablePath = process.env.TRESOLVA_BROWSER || '/usr/bin/chromium';

export default defineConfig({
  testDir: 'tests/journeys',
  outputDir: 'dist/journeys',
  fullyParallel: true,
  workers: 4,
  // Four browsers and their computers keep every core busy.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
  use: {
    launchOptions: {
      executablePath,
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
    viewport: { width: 412, height: 900 },
    hasTouch: true,
    locale: 'en-US',
    trace: 'retain-on-failure',
  },
});
