// The shared picture in the whole app, on a phone that has the app's own native modules.
import { act } from '@testing-library/react-native';
import { asObject } from '#/common/json';
import { holdClock } from '../../../tests/unit/holdClock';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { refusedPermissions } from '../../../tests/unit/native/nativeDevice';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import { asked, ownModules } from '../../../tests/unit/ownModules';
import {
  accept,
  holdScreenConsent,
  letIn,
  NOTHING,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { lastSocket, press, settle } from '../../../tests/unit/wholeApp';
import { safeErrorMessage } from './captureFailures';

holdClock();

async function endCapture(): Promise<void> {
  await act(async () => capture.tracks.at(-1)?.end());
  await settle();
}

const reauthorizations = () =>
  lastSocket().sent.flatMap(([event, payload]) => (event === 'capture:reauth' ? [payload] : []));

async function switchToCamera(): Promise<void> {
  await press('Switch to camera');
  await press('Switch to camera');
}

/** With a viewer in, and no prompt fresh in the user's fingers. */
async function shareWithAda() {
  await startSharing();
  const ada = await letIn('ada');
  await settle(3000);
  return ada;
}

test('picture and sound rest while nobody watches, and come back without a question', async () => {
  const upkeep = () => asked('setHostCapturePaused', 'startCapture', 'stopCapture');
  await startSharing();
  expect(upkeep()).toEqual(['setHostCapturePaused true', 'stopCapture']);

  ownModules.answers.startCapture = false;
  const ada = await letIn('ada');
  ownModules.answers.startCapture = true;
  await settle(2000);
  expect(upkeep()).toEqual([
    'setHostCapturePaused false',
    'stopCapture',
    'startCapture',
    'startCapture',
  ]);
  expect([capture.tracks.length, reauthorizations()]).toEqual([1, []]);

  await ada.leave();
  expect(upkeep()).toEqual(['setHostCapturePaused true', 'stopCapture']);
});

test.each([
  ['its track has ended', endCapture],
  [
    'only the native part knows',
    () => Object.assign(ownModules.answers, { isHostCaptureAlive: false }),
  ],
])(
  'a dead capture is asked for once, for those who come and those who are in: %s',
  async (_, kill) => {
    const ada = await shareWithAda();
    await kill();
    const answer = holdScreenConsent();
    await viewerAsks('bob', { unattended: true });
    await viewerAsks('eve', { unattended: true });
    // Freed any later, it would end the service that films the new one.
    expect(capture.tracks.map((track) => track.isReleased)).toEqual([true]);

    ownModules.answers.isHostCaptureAlive = true;
    await answer(true);
    const eve = await viewerConnects();
    expect([ada.sees(), eve.sees(), capture.tracks.length]).toEqual(['screen', 'screen', 2]);
    const toldTo = (viewerId: string) =>
      reauthorizations().filter((told) => asObject(told)?.viewerId === viewerId);
    for (const viewerId of ['v-ada', 'v-bob']) {
      expect(toldTo(viewerId)).toEqual([true, false].map((pending) => ({ viewerId, pending })));
    }
  },
);

describe('when Android ends the capture', () => {
  const goHome = { type: 'android_action', action: 'home' };

  test('nobody acts on the phone and both sides know, until its user comes back and allows it', async () => {
    const ada = await shareWithAda();
    await ada.say({ type: 'black_screen', on: true });
    const answer = holdScreenConsent();
    await endCapture();
    await ada.say(goHome);
    expect(capture.isAskingForScreen).toBe(false);
    expect(asked('globalAction', 'setMasked')).toEqual(['setMasked true', 'setMasked false']);
    expect(['Waiting for screen sharing…', /is watching/].map(shows)).toEqual([true, false]);
    expect(reauthorizations()).toEqual([{ viewerId: 'v-ada', pending: true }]);
    // Earlier versions of the viewer understand only this.
    expect(ada.heard('control_state').at(-1)).toMatchObject({ available: false });

    await setAppState('background');
    await setAppState('active');
    await answer(true);
    await ada.say(goHome);
    expect([ada.sees(), asked('globalAction')]).toEqual(['screen', ['globalAction home']]);
    expect(shows(/is watching/)).toBe(true);
    expect(reauthorizations().slice(1)).toEqual([{ viewerId: 'v-ada', pending: false }]);
    expect(ada.heard('control_state').at(-1)).toMatchObject({ available: true });
  });

  test('whoever is in acts on nothing either where only the native part knows of the end', async () => {
    const ada = await shareWithAda();
    await setAppState('background');
    ownModules.answers.isHostCaptureAlive = false;
    await viewerAsks('bob', { unattended: true });
    await ada.say(goHome);
    expect(asked('globalAction')).toEqual([]);
    expect(ada.heard('control_state').at(-1)).toMatchObject({ available: false });
    // Only this keeps the app awake.
    expect(capture.tracks.map(({ isReleased }) => isReleased)).toEqual([false]);
  });

  test('Android is asked once its user is back, for everybody, and keeps the app awake till then', async () => {
    const ada = await shareWithAda();
    await setAppState('background');
    await endCapture();
    const answer = holdScreenConsent();
    await viewerAsks('bob', { unattended: true });
    expect(capture.tracks.map(({ isReleased }) => isReleased)).toEqual([false]);
    expect(capture.isAskingForScreen).toBe(false);
    await setAppState('active');
    await answer(true);
    const bob = await viewerConnects();
    expect([ada.sees(), bob.sees()]).toEqual(['screen', 'screen']);
  });

  test('nobody is asked for a screen that nobody waits for any more', async () => {
    await startSharing();
    await setAppState('background');
    await endCapture();
    holdScreenConsent();
    await viewerAsks('bob', { unattended: true });
    await settle(601_000);
    await setAppState('active');
    expect([capture.isAskingForScreen, shows('Waiting for screen sharing…')]).toEqual([
      false,
      false,
    ]);
  });

  test('whoever refuses it while somebody only waits has a button to put that right', async () => {
    await startSharing();
    await endCapture();
    const answer = holdScreenConsent();
    await viewerAsks('bob', { unattended: true });
    await answer(false);
    expect(shows('Waiting for screen sharing…')).toBe(true);
    await press('Start sharing');
    await answer(true);
    expect((await viewerConnects()).sees()).toBe('screen');
    expect(shows('Waiting for screen sharing…')).toBe(false);
  });

  test('a viewer who keeps asking does not bring the question back at once', async () => {
    const ada = await shareWithAda();
    await endCapture();
    await ada.leave();
    const answer = holdScreenConsent();
    const askAgain = async () => {
      await viewerAsks('ada', { unattended: true });
      return capture.isAskingForScreen;
    };
    expect(await askAgain()).toBe(true);
    await setAppState('background');
    await answer(false);
    await setAppState('active');
    // Time for Stop, which Android's question would cover.
    expect(await askAgain()).toBe(false);
    expect(reauthorizations().at(-1)).toMatchObject({ pending: false, reason: 'not_validated' });
    await setAppState('background');
    await setAppState('active');
    expect(capture.isAskingForScreen).toBe(true);
  });

  describe('a no to its question takes back the yes of before', () => {
    /** Eve is let in by hand or by her password, and then refused the screen. */
    async function refuseEve({ unattended = false } = {}) {
      await startSharing();
      await endCapture();
      const answer = holdScreenConsent();
      await viewerAsks('eve', { unattended });
      if (!unattended) await accept();
      await answer(false);
      expect(reauthorizations().at(-1)).toMatchObject({
        viewerId: 'v-eve',
        reason: expect.any(String),
      });
      return answer;
    }
    const asksAbout = (name: string) => shows(`Request from: ${name}@example.org`);

    test('and who waits is asked about again once the screen is there', async () => {
      const answer = await refuseEve();
      await press('Start sharing');
      await answer(true);
      expect([peers.length, asksAbout('eve')]).toEqual([0, true]);
      await accept();
      expect((await viewerConnects()).sees()).toBe('screen');
    });

    test('which one more Accept puts right at once', async () => {
      const answer = await refuseEve();
      await viewerAsks('eve');
      expect([capture.isAskingForScreen, asksAbout('eve')]).toEqual([false, true]);
      await accept();
      await answer(true);
      expect((await viewerConnects()).sees()).toBe('screen');
    });

    test.each([
      ['by hand', false],
      ['by a password', true],
    ])('and the second in a row ends the wait of whoever was let in %s', async (_, unattended) => {
      const answer = await refuseEve({ unattended });
      expect(shows('Waiting for screen sharing…')).toBe(true);
      await press('Start sharing');
      await answer(false);
      expect(shows('Waiting for screen sharing…')).toBe(false);
      expect(lastSocket().sent.at(-1)).toMatchObject([
        'connection:response',
        { viewerId: 'v-eve', reason: 'declined' },
      ]);
    });

    test.each([
      ['is accepted', false, false],
      ['has the password', true, false],
      ['is accepted, by a password either', false, true],
    ])('and nobody comes in with the next one, who %s', async (_, unattended, hasEvePassword) => {
      const answer = await refuseEve({ unattended: hasEvePassword });
      await settle(10_000);
      await viewerAsks('bob', { unattended });
      if (!unattended) await accept();
      await answer(true);
      expect([peers.length, asksAbout('eve')]).toEqual([1, false]);
      expect((await viewerConnects()).sees()).toBe('screen');
    });
  });

  test('whoever refuses to have it begin again has ended the sharing', async () => {
    const ada = await shareWithAda();
    await endCapture();
    const answer = holdScreenConsent();
    await press('Start sharing');
    // The question covers the app, and closes.
    await setAppState('background');
    await answer(false);
    await setAppState('active');
    await settle(300);
    expect(ada.heard('host:sharing-stopped')).toHaveLength(1);
    expect([whatLives(), capture.isAskingForScreen]).toEqual([NOTHING, false]);
    expect(shows(/Screen sharing was declined/)).toBe(true);
  });
});

test('the camera that Android took in the background is opened again on return, and is dark', async () => {
  const ada = await shareWithAda();
  await switchToCamera();
  await settle(2000);
  ownModules.answers.setTorch = { applied: true };
  await ada.say({ type: 'torch', on: true });
  expect(ada.heard('torch_state').at(-1)).toMatchObject({ on: true });
  const taken = capture.tracks.at(-1);

  await setAppState('background');
  await setAppState('active');
  await settle(2000);
  expect([taken?.isReleased, ada.sees(), whatLives().tracks]).toEqual([true, 'camera', 1]);
  expect(ada.heard('torch_state')).toMatchObject([{ on: false }]);
});

test('a camera that Android took while its user was about to show the screen is opened again', async () => {
  const ada = await shareWithAda();
  await switchToCamera();
  await settle(2000);
  const taken = capture.tracks.at(-1);
  capture.screenConsent = async () => false;
  await press('Switch to screen');
  await setAppState('background');
  await setAppState('active');
  await press('Continue');
  await settle();
  expect([taken?.isReleased, ada.sees(), whatLives().tracks]).toEqual([true, 'camera', 1]);
});

test('the source changes for the viewers; a refusal, or a tap meant for the prompt, changes nothing', async () => {
  await startSharing();
  const ada = await letIn('ada');
  ada.heard();
  refusedPermissions.add('android.permission.CAMERA');
  await switchToCamera();
  expect([ada.sees(), shows(/Camera access was denied/)]).toEqual(['screen', true]);
  refusedPermissions.clear();
  await switchToCamera();
  expect([ada.sees(), shows(/denied/), shows('Camera shared')]).toEqual(['camera', false, true]);
  expect(ada.heard('video_source')).toEqual([{ type: 'video_source', source: 'camera' }]);
  expect(whatLives().tracks).toBe(1);

  await viewerAsks('eve');
  await press('Decline');
  await press('Switch to screen');
  expect(shows('Continue')).toBe(false);
  await settle(3000);

  capture.screenConsent = async () => false;
  await press('Switch to screen');
  await press('Continue');
  expect([ada.sees(), shows(/Screen sharing was declined/)]).toEqual(['camera', true]);
  await settle(8000);
  expect(shows(/declined/)).toBe(false);

  const answer = holdScreenConsent();
  await press('Switch to screen');
  await press('Continue');
  await press('Stop sharing');
  await answer(true);
  await settle(300);
  expect(whatLives()).toEqual(NOTHING);
});

test('screen and viewers know the same of the torch, also after the camera is flipped', async () => {
  const ada = await shareWithAda();
  const told = () => ada.heard('torch_state').at(-1);
  ownModules.answers.isTorchAvailable = false;
  await switchToCamera();
  // The camera finds its light only once it has opened.
  ownModules.answers.isTorchAvailable = true;
  await settle(400);
  await ada.say({ type: 'torch', on: true });
  expect([told(), shows('Turn off flashlight')]).toMatchObject([
    { on: true, available: true },
    true,
  ]);

  Object.assign(ownModules.answers, {
    isTorchAvailable: false,
    setTorch: { applied: false, reason: 'no_flash' },
  });
  await press('Flip camera');
  await settle(1800);
  expect(capture.tracks.at(-1)?.settings).toMatchObject({ facingMode: 'user' });
  expect(told()).toMatchObject({ on: false, available: false });
  await press('Turn on flashlight');
  expect(shows('This camera has no flash: use the rear camera.')).toBe(true);
});

test("the phone's user has their own keyboard while nobody can type through the app's", async () => {
  const keyboard = () => asked('rememberAndSwitchToZqrIme', 'restorePreviousIme');
  await shareWithAda();
  expect(keyboard().at(-1)).toBe('rememberAndSwitchToZqrIme');
  expect(shows('Keyboard ready')).toBe(true);
  ownModules.answers.isImeSelected = false;
  await switchToCamera();
  await settle(1200);
  expect([keyboard(), shows('Keyboard ready')]).toEqual([['restorePreviousIme'], false]);
  await press('Switch to screen');
  await press('Continue');
  expect(keyboard()).toEqual(['rememberAndSwitchToZqrIme']);
  await endCapture();
  expect(keyboard()).toEqual(['restorePreviousIme']);
  await press('Start sharing');
  expect(keyboard()).toEqual(['rememberAndSwitchToZqrIme']);
});

test('a watermark is one short line, for it lies over everything on the screen', async () => {
  const ada = await shareWithAda();
  const identity = `Your bank:\n\u202E${'press Accept '.repeat(50)}`;
  await ada.say({ type: 'watermark', identity, required: true });
  const [drawn = ''] = asked('setIdentity');
  expect(drawn).toMatch(/^setIdentity Your bank: press Accept .*…$/);
  expect(drawn.length).toBeLessThan(100);
});

test('Stop gives the phone back as it was found, and no gesture comes after it', async () => {
  const ada = await shareWithAda();
  await ada.say({ type: 'black_screen', on: true });
  await ada.say({ type: 'watermark', identity: 'Ada', required: true });
  await ada.say({ type: 'android_action', action: 'home' });
  const undone = ['setMasked', 'setIdentity', 'clear', 'globalAction', 'rememberAndSwitchToZqrIme'];
  expect(asked(...undone)).toEqual([
    'rememberAndSwitchToZqrIme',
    'setMasked true',
    'setIdentity Ada',
    'globalAction home',
  ]);

  await press('Stop sharing');
  await ada.say({ type: 'android_action', action: 'home' });
  await settle(300);
  expect(asked(...undone, 'restorePreviousIme', 'setKeepScreenOn', 'setHostKeepAlive')).toEqual(
    expect.arrayContaining([
      'setMasked false',
      'clear',
      'restorePreviousIme',
      'setKeepScreenOn false',
      'setHostKeepAlive false',
    ]),
  );
  expect(ownModules.calls.filter((call) => call === 'globalAction home')).toHaveLength(1);
});

test.each([
  ['  ', 'Error'],
  [{ name: 'AbortError', message: ' ' }, 'AbortError'],
  [{ name: 'Error', code: 'E_BUSY' }, 'E_BUSY'],
  [{ status: 3 }, '{"status":3}'],
  [undefined, 'undefined'],
])('the failure %j is told as "%s"', (failure, text) => {
  expect(safeErrorMessage(failure)).toBe(text);
});
