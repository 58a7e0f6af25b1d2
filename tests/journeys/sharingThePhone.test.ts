// Somebody shares their phone, and a technician works on it: both with this app.
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { asList, asObject, type JsonObject } from '../../src/common/json.ts';
import {
  askToConnect,
  consentPrompt,
  expectPicture,
  fingersOf,
  letIn,
  openTool,
  readPhone,
  signInWith,
  startSharing,
} from './host.ts';
import { expect, expectSignedOut, noteTexts, signOut, test } from './journey.ts';
import { press } from './session.ts';

test.slow();
test.use({ actionTimeout: 30_000 });

const safetyCodeOn = (page: Page) => page.getByText(/\d{5}\s+\d{5}\s+\d{5}/).innerText();

test('a technician is asked about, works on the phone, and is told when it stops', async ({
  page: viewer,
  anotherPhone,
  lab,
}) => {
  const phone = await anotherPhone();
  const clientId = await startSharing(phone);

  await test.step('the prompt counts from 30, and both then show the same code', async () => {
    const prompts = await noteTexts(phone, '[role=dialog]');
    await signInWith(viewer);
    await askToConnect(viewer, clientId);
    await expect(consentPrompt(phone)).toContainText(`Request from: ${TECHNICIAN}`);
    await expect(consentPrompt(phone)).toContainText(/Declined automatically in [12]\d s/);
    expect(/Declined automatically in (\d+) s/.exec((await prompts()).join())?.[1]).toBe('30');
    await press(phone, 'Accept');
    await expectPicture(viewer);
    await expect(phone.getByRole('heading', { name: 'Screen shared' })).toBeVisible();
    await expect(phone.getByText(TECHNICIAN, { exact: true })).toBeVisible();
    await expect
      .poll(() => lab.hands.received('POST', '/sessions/consent').map(({ body }) => body))
      .toMatchObject([{ accepted: true, machineClientId: clientId, reason: 'accepted' }]);

    await openTool(viewer, 'Safety code');
    expect(await safetyCodeOn(viewer)).toBe(await safetyCodeOn(phone));
    await press(viewer, 'Close');
    await press(viewer, 'More');
  });

  await test.step('a tap ticks a note off, and typing writes one', async () => {
    await fingersOf(viewer).tapAt({ x: 240, y: 260 });
    await press(viewer, 'Keyboard');
    await expect(viewer.locator('input:focus, textarea:focus')).toBeAttached();
    await viewer.keyboard.type('Call me');
    await expect.poll(async () => (await readPhone(phone)).draft).toBe('Call me');
    expect((await readPhone(phone)).notes).toContainEqual({
      text: 'Call the dentist',
      isDone: true,
    });
    await press(viewer, 'Keyboard');
  });

  await test.step('they chat', async () => {
    await openTool(viewer, 'Chat');
    await viewer.getByRole('textbox', { name: 'Write a message…' }).fill('Is it better now?');
    const alerts = await noteTexts(phone, '[role=alert]');
    await press(viewer, 'Send');
    await expect
      .poll(async () => (await alerts()).find((text) => text.includes('Is it better now?')))
      .toContain(TECHNICIAN);
    await press(phone, 'Chat (1)');
    await expect(phone.getByRole('log')).toContainText('Is it better now?');
    await phone.getByRole('textbox', { name: 'Write a message…' }).fill('Much, thank you.');
    await press(phone, 'Send');
    await expect(viewer.getByRole('log')).toContainText('Much, thank you.');
    await phone.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
    await press(viewer, 'Close');
  });

  await test.step('a file is fetched from the shared folder, and one is sent', async () => {
    await phone.evaluate(
      "tresolva.play.putFile('file:///storage/emulated/0/Download/invoice.txt', '42 euros')",
    );
    await press(phone, 'Choose a folder');
    await press(phone, 'OK');
    await expect(phone.getByText('Shared folder: Download', { exact: true })).toBeVisible();

    await openTool(viewer, 'Files');
    await viewer.getByRole('button', { name: /^invoice\.txt/ }).click();
    const [fetched] = await Promise.all([
      viewer.waitForEvent('download'),
      press(viewer, 'Download'),
    ]);
    expect(await readFile(await fetched.path(), 'utf8')).toBe('42 euros');

    await viewer.getByRole('tab', { name: 'Files' }).click();
    const [chooser] = await Promise.all([
      viewer.waitForEvent('filechooser'),
      press(viewer, 'Send a file'),
    ]);
    const buffer = Buffer.from('Switch it off and on.');
    await chooser.setFiles({ name: 'advice.txt', mimeType: 'text/plain', buffer });
    await expect(viewer.getByText('Completed')).toHaveCount(2);
    const kept = async () => {
      const files = Object.keys(asObject(await phone.evaluate('tresolva.play.files()')) ?? {});
      const address = files.find((file) => file.endsWith('/advice.txt'));
      return phone.evaluate(`tresolva.play.file('${address}').then((file) => file.text())`);
    };
    await expect(async () => expect(await kept()).toBe(buffer.toString())).toPass();
    await press(viewer, 'Close');
  });

  await test.step('what the technician draws stays on the phone for a colleague', async () => {
    await openTool(viewer, 'Annotate');
    await fingersOf(viewer).move([{ x: 150, y: 350 }], [{ x: 200, y: 400 }], [{ x: 260, y: 450 }]);
    const colleague = await anotherPhone();
    await letIn(colleague, phone, clientId);
    await expect(colleague.locator('canvas')).toBeVisible();
    await expect(phone.getByText(TECHNICIAN, { exact: true })).toHaveCount(2);
  });

  await test.step('Android ends the capture, and the user allows it again', async () => {
    const lost = viewer.getByText('The phone must allow screen sharing again');
    await phone.evaluate('tresolva.play.endScreenCapture()');
    await expect(lost).toBeVisible();
    await expect(viewer.getByText('Control turned off on the device')).toBeHidden();
    await expect(phone.getByRole('heading', { name: 'Screen shared' })).toBeHidden();
    await press(phone, 'Start sharing');
    await expect(lost).toBeHidden();
    await expect(phone.getByRole('heading', { name: 'Screen shared' })).toBeVisible();
  });

  await press(phone, 'Stop sharing');
  await expect(viewer.getByText('The remote device stopped sharing its screen.')).toBeVisible();
  await expect(phone.getByRole('heading', { name: 'Ready', exact: true })).toBeVisible();
});

/** Runs in the page before the app, and counts what is open there. */
function countWhatLives(): void {
  const sockets: WebSocket[] = [];
  const peers: RTCPeerConnection[] = [];
  const tracks: MediaStreamTrack[] = [];
  const workers = new Set<Worker>();
  const timers = new Map<unknown, number>();

  window.WebSocket = class extends WebSocket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols);
      sockets.push(this);
    }
  };
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      peers.push(this);
    }
  };
  window.Worker = class extends Worker {
    constructor(url: string | URL, options?: WorkerOptions) {
      super(url, options);
      workers.add(this);
    }
    override terminate() {
      workers.delete(this);
      super.terminate();
    }
  };
  const { captureStream } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.captureStream = function (rate) {
    const stream = captureStream.call(this, rate);
    tracks.push(...stream.getTracks());
    return stream;
  };

  const { setTimeout, setInterval, clearTimeout } = window;
  const noted =
    (set: typeof setInterval, repeats: boolean) =>
    (act: () => void, ms = 0) => {
      const id = set(() => {
        if (!repeats) timers.delete(id);
        act();
      }, ms);
      timers.set(id, ms);
      return id;
    };
  const clear = (id: number) => {
    timers.delete(id);
    clearTimeout(id);
  };
  Object.assign(window, {
    setTimeout: noted(setTimeout, false),
    setInterval: noted(setInterval, true),
    clearTimeout: clear,
    clearInterval: clear,
    whatLives: () => ({
      sockets: sockets.filter(({ readyState }) => readyState !== WebSocket.CLOSED).length,
      peers: peers.filter(({ signalingState }) => signalingState !== 'closed').length,
      tracks: tracks.filter(({ readyState }) => readyState === 'live').length,
      workers: workers.size,
      timers: [...timers.values()].sort((a, b) => a - b),
    }),
  });
}

test('signing out while sharing leaves no socket, track or timer', async ({
  page: viewer,
  anotherPhone,
}) => {
  const phone = await anotherPhone();
  await phone.addInitScript(countWhatLives);
  const whatLives = async () => asObject(await phone.evaluate('whatLives()')) ?? {};
  await signInWith(phone);
  await signOut(phone);
  let atRest: JsonObject = {};
  await expect(async () => {
    atRest = await whatLives();
    // What is left of a sign-out without sharing: only timers that repeat for as long as the app runs.
    expect(asList(atRest.timers)?.filter((ms) => Number(ms) < 15_000)).toEqual([]);
    expect(atRest).toMatchObject({ sockets: 0, peers: 0, tracks: 0, workers: 0 });
  }).toPass();

  await letIn(viewer, phone, await startSharing(phone));
  expect(await whatLives()).toMatchObject({ sockets: 1, peers: 1, tracks: 1 });
  await press(phone, 'Back');
  await expect(phone.getByText("A computer is watching this phone's screen live.")).toBeVisible();
  await signOut(phone);

  await expect(viewer.getByText('The remote device stopped sharing its screen.')).toBeVisible();
  await expectSignedOut(phone);
  await expect.poll(whatLives).toEqual(atRest);
});
