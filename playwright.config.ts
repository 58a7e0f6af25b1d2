import { defineConfig } from '@playwright/test';

// Whatever browser this machine has: `globalSetup` finds it before the journeys read this file anew.
const executablePath = process.env.TRESOLVA_BROWSER;

// The browser's own window costs more than the app does: every new one loads two hidden pages for its
// address bar, and a process for a second tab.
const NEVER_USED = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'SpareRendererForSitePerProcess'];
// Our list takes the place of Playwright's, so it repeats those that bear on a journey.
const IN_THE_WAY = [
  ...['AvoidUnnecessaryBeforeUnloadCheckSync', 'DestroyProfileOnBrowserClose', 'PaintHolding'],
  ...['HttpsUpgrades', 'HttpsFirstBalancedModeAutoEnable', 'AvoidCorsURLLoaderRestartOnRedirect'],
  ...['AimEnabled', 'LensOverlay', 'MediaRouter', 'NetworkTimeServiceQuerying'],
  ...['OptimizationHints', 'PreconnectToSearch'],
];

export default defineConfig({
  testDir: 'tests/journeys',
  outputDir: 'dist/journeys',
  globalSetup: './tests/journeys/buildApp.ts',
  fullyParallel: true,
  // The browsers, one for every two cores, and their computers keep all cores busy.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
  use: {
    launchOptions: {
      executablePath,
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        `--disable-features=${[...NEVER_USED, ...IN_THE_WAY].join()}`,
      ],
    },
    viewport: { width: 412, height: 900 },
    hasTouch: true,
    locale: 'en-US',
    // The trace keeps the page at every step; a film beside it would take a quarter of the cores.
    trace: { mode: 'retain-on-failure', screenshots: false },
    screenshot: 'only-on-failure',
  },
});
