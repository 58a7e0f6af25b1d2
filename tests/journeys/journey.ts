// What every journey starts from: the app in a browser, and a lab of the test's own around it.
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test';
import { type Lab, startLab } from '../../lab/Lab.ts';
import { PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import type { Network } from '../../lab/signalling.ts';

type Given = {
  /** Whether the lab has a computer to see and control. */
  hasComputer: boolean;
  lab: Lab;
  /** A test that asks for it can cut any device off for real. */
  network: Network;
  /** Takes one more phone in hand, with nothing stored on it; `goto('/')` opens its app. */
  anotherPhone: (edition?: 'account' | 'quick-support') => Promise<Page>;
};

export { expect };

export const test = base.extend<Given>({
  hasComputer: [false, { option: true }],
  lab: async ({ hasComputer: computer }, use, journey) => {
    // Whoever plays a journey again meets the same habits.
    const lab = await startLab({
      appFolder: 'dist/account/web',
      computer,
      seed: journey.title,
      isSparing: true,
    });
    // What changes is sent at once; nobody needs to decode a still desktop 24 times a second.
    await lab.computer?.change({ stillFramesASecond: 2 });
    await use(lab);
    await lab.stop();
    if (journey.status === journey.expectedStatus) return;
    console.log(`The lab of the next failure: LAB_SEED="${lab.habits.seed}"`);
  },
  baseURL: async ({ lab }, use) => use(lab.url),
  context: async ({ context, lab }, use) => {
    await setClock(context, lab);
    await use(context);
  },
  network: async ({ lab }, use) => use(lab.signalling.layCable()),
  anotherPhone: async ({ browser, lab }, use) => {
    const phones: BrowserContext[] = [];
    await use(async (edition = 'account') => {
      const baseURL = edition === 'account' ? lab.secondPhoneUrl : lab.quickSupportUrl;
      const phone = await browser.newContext({ baseURL });
      await setClock(phone, lab);
      phones.push(phone);
      return phone.newPage();
    });
    await Promise.all(phones.map((phone) => phone.close()));
  },
});

/** Phones whose time was set by hand are hours off, and nobody notices. */
function setClock(phone: BrowserContext, { habits }: Lab): Promise<unknown> {
  const hoursAhead = habits.choose("a phone's clock", [0, -2, 3]);
  return phone.addInitScript((ahead) => {
    const { now } = Date;
    Date.now = () => now() + ahead;
    globalThis.Date = new Proxy(Date, {
      construct: (Clock, given) =>
        Reflect.construct(Clock, given.length === 0 ? [Clock.now()] : given),
    });
  }, hoursAhead * 3_600_000);
}

/** Sends the sign-in form; what comes next is the caller's to expect. */
export async function sendSignIn(page: Page, email: string, password = PASSWORD): Promise<void> {
  await page.getByRole('textbox', { name: 'Email address' }).fill(email);
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.keyboard.press('Enter');
}

/** Opens the app and signs in, as the lab's technician unless told otherwise. */
export async function signIn(page: Page, email = TECHNICIAN): Promise<void> {
  await page.goto('/');
  await sendSignIn(page, email);
  await expectSignedIn(page);
}

export async function expectSignedIn(page: Page): Promise<void> {
  await expect(page.getByRole('heading', { name: 'My devices' })).toBeVisible();
}

export async function expectSignedOut(page: Page): Promise<void> {
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expectSignedOut(page);
}

/** Brings the page to the front, or puts another one before it. */
export function show(page: Page, state: 'visible' | 'hidden'): Promise<void> {
  return page.evaluate((now) => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, value: now });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);
}

/**
 * For what shows only for a moment, and may be gone before a busy machine looks: from now on the page
 * itself notes every text that these elements show. Gives what reads the notes, oldest first.
 */
export async function noteTexts(page: Page, selector = 'body'): Promise<() => Promise<string[]>> {
  const notes = await page.evaluateHandle((wanted) => {
    const texts = new Set<string>();
    new MutationObserver(() => {
      for (const element of document.querySelectorAll<HTMLElement>(wanted)) {
        if (element.checkVisibility()) texts.add(element.textContent);
      }
    }).observe(document.body, { childList: true, characterData: true, subtree: true });
    return texts;
  }, selector);
  return () => notes.evaluate((texts) => [...texts]);
}

/** Does this, and expects the page to show the text for however short a time. */
export async function expectBriefly(page: Page, text: string, act: () => Promise<unknown>) {
  const shown = await noteTexts(page);
  await act();
  await expect.poll(shown).toContainEqual(expect.stringContaining(text));
}

/** Stops the page's time, whose clock must be installed: no timer fires until it is told to. */
export async function stopTime(page: Page): Promise<void> {
  // The clock stops only at a time that is still to come when the order arrives.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000);
}

/** In an app that speaks English. The list draws only the rows in sight, so it is scrolled to this one. */
export async function chooseLanguage(page: Page, nativeName: string): Promise<void> {
  await page.getByRole('button', { name: 'Interface language' }).click();
  const sheet = page.getByRole('dialog', { name: 'Language' });
  const row = sheet.getByText(nativeName, { exact: true });
  await sheet.getByText('Afrikaans', { exact: true }).hover();
  await expect(async () => {
    await page.mouse.wheel(0, 200);
    await expect(row).toBeAttached({ timeout: 500 });
  }).toPass({ intervals: [0] });
  await row.click();
}
