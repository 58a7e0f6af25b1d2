// What the journeys of a shared phone start from: one phone that shares itself, and others that come.
import type { Locator, Page } from '@playwright/test';
import { asList, asObject, type JsonObject } from '../../src/common/json.ts';
import { Fingers, type Hand } from './fingers.ts';
import { expect, signIn } from './journey.ts';
import { press } from './session.ts';

const PHONE_NAME = 'Kitchen phone';
/** In pixels, while it stands upright. */
const PHONE_SCREEN = { width: 480, height: 960 };

/** Signs in with these settings stored. */
export async function signInWith(page: Page, settings: object = {}, email?: string): Promise<void> {
  // The notice about keyboard layouts comes once in a phone's life; here it has been.
  const stored = JSON.stringify({ physicalKeyboardLayoutPrompted: true, ...settings });
  await page.addInitScript((text) => localStorage.setItem('zqr_app_settings_v1', text), stored);
  await signIn(page, email);
}

/** Signs in and shares the screen; gives the phone's ID once it can be reached. */
export async function startSharing(phone: Page, settings: object = {}): Promise<string> {
  await signInWith(phone, settings);
  await press(phone, 'Open sharing for this phone');
  await phone.getByRole('textbox', { name: 'Device name' }).fill(PHONE_NAME);
  await press(phone, 'Start sharing');
  await expect(phone.getByText('Online, waiting for a connection')).toBeVisible();
  return phone.getByText(/^\d{9}$/).innerText();
}

/** From the device list of somebody who is signed in. */
export async function askToConnect(viewer: Page, clientId: string): Promise<void> {
  await viewer.getByRole('textbox', { name: 'Manual entry' }).fill(clientId);
  await press(viewer, 'Connect');
}

export function consentPrompt(phone: Page): Locator {
  return phone.getByRole('dialog', { name: 'Connection request' });
}

/** Waits until the phone's picture moves on the viewer's screen. */
export async function expectPicture(viewer: Page): Promise<void> {
  const video = viewer.locator('video');
  await expect
    .poll(() => video.evaluate((shown: HTMLVideoElement) => shown.videoWidth), { timeout: 30_000 })
    .toBeGreaterThan(0);
}

/** Signs a viewer in, who asks, is accepted by the phone's user, and sees the phone. */
export async function letIn(viewer: Page, phone: Page, clientId: string): Promise<void> {
  await signInWith(viewer);
  await askToConnect(viewer, clientId);
  await consentPrompt(phone).getByRole('button', { name: 'Accept' }).click();
  await expectPicture(viewer);
}

/** Presses one of the session's tools, wherever in its bars it lies. */
export async function openTool(viewer: Page, name: string): Promise<void> {
  const tool = viewer.getByRole('button', { name, exact: true });
  if (!(await tool.isVisible())) await press(viewer, 'More');
  await tool.click();
}

/** Bare fingers on a phone's picture. */
export const fingersOf = (viewer: Page, hand: Hand = {}) =>
  new Fingers(viewer, { screen: PHONE_SCREEN, ...hand });

/** What the shared screen shows. */
export async function readPhone(phone: Page): Promise<JsonObject> {
  return asObject(await phone.evaluate('tresolva.play.readPhone()')) ?? {};
}

/** What was asked of one of the phone's stand-ins, oldest first. */
export async function callsOf(phone: Page, standIn: string): Promise<unknown[]> {
  return asList(await phone.evaluate(`tresolva.standIns.${standIn}?.calls`)) ?? [];
}
