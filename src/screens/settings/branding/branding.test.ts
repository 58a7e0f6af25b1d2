/*
 * Plays the branding form on the settings screen against a fake service and a fake phone disk.
 * What the user picks is laid on that disk beforehand, and what the service answers is set per
 * request, at the start or midway. The checks look at the screen and at the body of the last save,
 * so a step often relies on the draft that earlier steps have left.
 */
import { screen } from '@testing-library/react-native';
import { ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import { stripedJpeg } from '../../../../tests/unit/native/nativeSkia';
import { phoneDisk } from '../../../../tests/unit/phoneDisk';
import {
  answer,
  button,
  openSettings,
  pressIn,
  shows,
  type,
} from '../../../../tests/unit/settingsPage';
import { press, settle } from '../../../../tests/unit/wholeApp';

const READ = 'GET /organizations/North/branding-public';
const SAVE = 'PUT /organizations/North/branding';
const LOGO = 'data:image/png;base64,AA==';

holdClock();

/**
 * The file has to be in place before the press, which is what asks for it. The image has a single
 * colour, so the colour expected from it is known.
 */
async function pick(color: string, mimeType = 'image/jpeg') {
  phoneDisk.fileToPick = { name: 'logo', type: mimeType, content: stripedJpeg(9, 9, [color]) };
  await press('Choose a logo');
}

test('nothing can be saved over a branding that could not be read', async () => {
  const service = await openSettings({ [READ]: { status: 500 }, [SAVE]: ok() });
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull();

  service.on(READ, ok({ logo: LOGO }));
  await press('Retry');
  // Five digits are no colour: the form refuses them itself, and no request goes out.
  await type('Primary color', '#abcde');
  await press('Save');
  expect([shows(/^Invalid color/), service.calls.includes(SAVE)]).toEqual([true, false]);
  await type('Primary color', ' #ABCDEF');
  await press('Save');
  // The leading space is gone, and the empty second colour is left out of the body.
  expect(service.last(SAVE).body).toEqual({ logo: LOGO, colorPrimary: '#ABCDEF' });

  service.on(SAVE, { status: 403 });
  await press('Remove logo');
  await press('Save');
  // A removed logo is left out too, not sent as an empty string.
  expect(service.last(SAVE).body).toEqual({ colorPrimary: '#ABCDEF' });
  expect([shows(/^Only an owner or admin/), shows('Branding saved.')]).toEqual([true, false]);
});

test('a branding that is slow to come is neither saved over nor shown for another', async () => {
  const service = await openSettings({ [READ]: 'held' });
  expect(button('Save')).toBeDisabled();
  // As long as the answer is held, the box must not claim that there is no logo.
  expect(shows('No logo')).toBe(false);
  await pressIn('Organization branding', 'South');
  // North's answer arrives when South is already shown, and must not replace South's colour.
  await answer(service, READ, { colorPrimary: '#999999' });
  expect(screen.getByLabelText('Primary color')).toHaveDisplayValue('#111111');
});

test('a first logo fills empty colours, a second only proposes, a bad one changes nothing', async () => {
  // Here the user is admin of a single organisation, whose name is then not shown, nor is the
  // section for the AI key.
  const admin = { role: 'admin', organization: { id: 'North', name: 'North' } };
  await openSettings({ 'GET /organizations': ok([admin]) });
  expect([shows('North'), shows('Personal AI key')]).toEqual([false, false]);

  // The colours were empty and are filled directly, so nothing is left to propose. The second logo
  // meets colours that exist, and leaves them alone.
  await pick('#ff0000');
  expect(shows("Use the logo's colors")).toBe(false);
  await pick('#0000ff');
  expect(shows("Use the logo's colors")).toBe(true);
  // The refused type must cost neither the logo nor the colours already in the draft.
  await pick('#00ff00', 'image/gif');
  expect([shows(/^This file can't be used/), shows('Remove logo')]).toEqual([true, true]);
  expect(screen.getByLabelText('Primary color')).toHaveDisplayValue('#ff0000');
});

test('a second tap before the picker has come does not cost the logo', async () => {
  await openSettings();
  let close = () => {};
  // Keeps the picker open until `close` is called, so that both taps below fall into the time
  // before it has answered.
  phoneDisk.pickerCloses = new Promise((resolve) => {
    close = resolve;
  });
  await pick('#ff0000');
  await pick('#ff0000');
  close();
  await settle();
  expect([shows(/^This file can't be used/), shows('Remove logo')]).toEqual([false, true]);
});
