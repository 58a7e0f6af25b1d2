// What a technician sends to a phone on which no folder is chosen for it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { appFolder } from '#/files/phone/appFolder';
import { holdClock } from '../../../tests/unit/holdClock';
import { notices } from '../../../tests/unit/native/nativeNotifications';
import { phoneDisk } from '../../../tests/unit/phoneDisk';
import { letIn, setAppState, shows, startSharing } from '../../../tests/unit/sharedPhone';
import { press, settle } from '../../../tests/unit/wholeApp';

holdClock();

test('documents that stay in the app are told of in one notice, and can be handed on', async () => {
  phoneDisk.put(`${appFolder()}old.pdf`, 'from last week');
  phoneDisk.put(`${appFolder()}bill\u202Efdp.apk`, 'that passes for a PDF');
  await startSharing();
  expect([shows('old.pdf'), shows('billfdp.apk')]).toEqual([true, true]);
  expect(shows(/Other files \(PDF, zip…\) stay inside the app/)).toBe(true);
  const { peer } = await letIn('ada');
  const files = await act(async () => peer.openChannel('file'));
  const send = async (name: string) => {
    await act(async () => files.say({ t: 'begin', id: name, name, size: 3 }));
    await settle();
    await act(async () => files.say(new Uint8Array([1, 2, 3])));
    await act(async () => files.say({ t: 'end', id: name }));
    await settle(1000);
  };
  notices.shown.clear();
  await setAppState('background');
  for (const name of ['a.pdf', 'b.pdf', 'c.pdf', '\u202Ed.pdf']) await send(name);
  expect([...notices.shown.values()].map(({ content }) => content.body)).toEqual(['d.pdf']);
  await setAppState('active');

  expect(notices.shown.size).toBe(0);
  expect(['d.pdf', 'b.pdf', 'a.pdf', 'OK'].map(shows)).toEqual([true, true, false, false]);
  const [newest] = screen.getAllByRole('button', { name: 'Share' });
  if (newest) await fireEvent.press(newest);
  await settle();
  expect(phoneDisk.shared.map((uri) => uri.split('/').at(-1))).toEqual(['d.pdf']);
  await press('More');
  expect(shows('a.pdf')).toBe(true);
});
