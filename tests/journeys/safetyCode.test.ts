// Both people compare the safety code to know that nobody stands between them.
import type { Page } from '@playwright/test';
import { expect, openSession, test } from './session.ts';

const FOREIGN = `a=fingerprint:sha-256 ${Array(32).fill('AB').join(':')}`;

async function openSafetyCode(page: Page): Promise<void> {
  await openSession(page, 'nothing');
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Safety code' }).click();
}

// Only a computer with somebody in front of it has anyone to read the code to.
test.beforeEach(({ computer }) => computer.change({ autoAccept: false, canRestart: false }));

test('viewer and host show the same code', async ({ page, computer }) => {
  await openSafetyCode(page);
  const code = (await computer.look()).viewers[0]?.safetyCode ?? '';
  expect(code).toMatch(/^(\d{5} ){5}\d{5}$/);
  await expect(page.getByText(code.slice(0, 17).replaceAll(' ', '  '))).toContainText(
    code.slice(18).replaceAll(' ', '  '),
  );
});

test('a foreign certificate beside the real one leaves no code to trust', async ({ page, lab }) => {
  // The connection takes it from the first part of the answer, and ignores what the others name.
  lab.signalling.requests.tamper = (sdp) => {
    const [first, ...others] = sdp.split(/(?=m=)/).slice(1);
    const head = sdp.slice(0, sdp.indexOf('m='));
    return [head, first, ...others.map((part) => part.replace(/a=fingerprint.*/, FOREIGN))].join(
      '',
    );
  };
  await openSafetyCode(page);
  await expect(page.getByText('Code unavailable')).toBeVisible();
});
