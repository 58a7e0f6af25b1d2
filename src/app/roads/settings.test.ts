// The settings, through the whole app as Android loads it.
import { fireEvent, screen } from '@testing-library/react-native';
import { loadSettings } from '#/settings/settingsStore';
import { ok } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { stripedJpeg, undisposed } from '../../../tests/unit/native/nativeSkia';
import { CACHE, DOCUMENTS, phoneDisk } from '../../../tests/unit/phoneDisk';
import {
  button,
  comeBack,
  openSettings,
  owner,
  pressIn,
  section,
  shows,
} from '../../../tests/unit/settingsPage';
import { press, settle } from '../../../tests/unit/wholeApp';

holdClock();
beforeEach(() => phoneDisk.reset());

test('from the device list to a preference, a logo with its colours, and back', async () => {
  const service = await openSettings({ 'PUT /organizations/South/branding': ok() });

  await pressIn('Cursor sensitivity', 'Fast');
  await fireEvent.press(screen.getByRole('switch', { name: 'Lock orientation' }));
  await settle();
  expect(await loadSettings()).toMatchObject({ cursorSensitivity: 1.8, lockOrientation: true });
  // This phone has no module for attached keyboards or for dimming.
  expect(shows('Physical keyboard')).toBe(false);
  expect(button('Allow screen dimming')).toBeDisabled();

  await pressIn('Organization branding', 'South');
  const stripes = ['#ffffff', '#00aa00', '#cc2200', '#cc2200'];
  const content = stripedJpeg(2000, 1000, stripes, 300_000);
  phoneDisk.fileToPick = { name: 'logo.jpg', type: 'image/jpeg', content };
  await press('Choose a logo');
  service.on('GET /organizations', ok([owner('East'), owner('North'), owner('South')]));
  await comeBack(service);
  expect(section('Organization branding').getByRole('button', { name: 'East' })).not.toBeSelected();
  expect(shows('Logo reduced to 236 KB.')).toBe(true);
  expect(screen.getByLabelText('Primary color')).toHaveDisplayValue('#111111');

  await press("Use the logo's colors");
  await press('Save');
  expect(service.last('PUT /organizations/South/branding').body).toEqual({
    logo: expect.stringMatching(/^data:image\/webp;base64,UklGR/),
    colorPrimary: '#cc2200',
    colorSecondary: '#00aa00',
  });
  expect([undisposed.size, phoneDisk.filesIn(CACHE)]).toEqual([0, []]);

  await press('Back');
  expect(shows('My devices')).toBe(true);
});

test('the session log shows the newest first, however long it is, until it is cleared', async () => {
  const visit = [
    { ts: 1, event: 'open', viewerId: 'v-1', attended: true, email: 'sam@example.org' },
    { ts: 2, event: 'close', viewerId: 'v-1', durSec: 0 },
  ].map((record) => `${JSON.stringify(record)}\n`);
  phoneDisk.put(`${DOCUMENTS}.zqr_sessions.log`, visit.join('').repeat(4000));
  await openSettings();

  await press('View log');
  const heads = screen.getAllByText(/onnected · v-1$/);
  expect(heads[0]).toHaveTextContent('Disconnected · v-1');
  expect(heads.length).toBeLessThan(60);
  expect([shows('Duration: 0 s'), shows('Accepted on this device · sam@example.org')]).toEqual([
    true,
    true,
  ]);

  await press('Cancel');
  await press('Clear log');
  await press('Clear');
  await press('View log');
  expect(shows('No sessions recorded')).toBe(true);
});
