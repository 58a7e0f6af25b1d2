// What the journeys of a session start from: the lab's computer, and this device as a phone with bare
// hands, or with a mouse and a keyboard.
import type { Page } from '@playwright/test';
import type { RunningComputer } from '../../lab/computer/startComputer.ts';
import { asObject, type JsonObject } from '../../src/common/json.ts';
import { Fingers } from './fingers.ts';
import { expect, test as journey, signIn } from './journey.ts';

export { expect };

type Given = { computer: RunningComputer; fingers: Fingers };

export const test = journey.extend<Given>({
  hasComputer: true,
  computer: async ({ lab }, use) => {
    if (!lab.computer) throw new Error('This lab has no computer.');
    await use(lab.computer);
  },
  fingers: async ({ page, lab }, use) => use(new Fingers(page, { habits: lab.habits })),
});

/** Signs in and connects to the lab's computer. */
export async function openSession(
  page: Page,
  attached: 'nothing' | 'mouseAndKeyboard',
  settings: Record<string, string> = {},
) {
  // The notice about keyboard layouts comes once in a phone's life; here it has been.
  const stored = JSON.stringify({ physicalKeyboardLayoutPrompted: true, ...settings });
  await page.addInitScript((text) => localStorage.setItem('zqr_app_settings_v1', text), stored);
  await signIn(page);
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
  await expect(page.locator('canvas')).toHaveAttribute('width', '1920');
  await attach(page, attached === 'mouseAndKeyboard');
}

/** Plugs a mouse and a keyboard in or out, and waits until the session has taken them or let go. */
export async function attach(page: Page, isAttached: boolean): Promise<void> {
  await page.evaluate(`tresolva.play.attach({ mouse: ${isAttached}, keyboard: ${isAttached} })`);
  // The mouse is taken in the same drawing as the keys.
  await page.waitForFunction(`${isAttached} === (tresolva.standIns.HardwareInput?.calls
    .findLast((call) => call.startsWith('setKeyboardCapture')) === 'setKeyboardCapture true')`);
}

export function press(page: Page, button: string): Promise<void> {
  return page.getByRole('button', { name: button, exact: true }).click();
}

/** What viewers have said to the computer, of this type. */
export async function heard(computer: RunningComputer, type: string): Promise<JsonObject[]> {
  const { received } = await computer.look();
  return received.flatMap(({ message }) => {
    const said = asObject(message);
    return said?.type === type ? [said] : [];
  });
}

/** From the device list. */
export function openHistoryOf(page: Page, machine: RegExp): Promise<void> {
  const row = page.getByRole('button', { name: machine }).locator('..');
  return row.getByRole('button', { name: 'Device history' }).click();
}
