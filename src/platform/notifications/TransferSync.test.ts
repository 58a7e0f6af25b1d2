import { holdClock } from '../../../tests/unit/holdClock';
import { offerPlainModule } from '../../../tests/unit/native/bridge';
import { notices } from '../../../tests/unit/native/nativeNotifications';
import { isProgressNoticeWanted } from './progressNotice';
import { TransferSync } from './TransferSync';

holdClock();

async function shade() {
  await jest.advanceTimersByTimeAsync(0);
  return [...notices.shown.values()].map(({ content }) => content.body);
}

test('without the module, a count shows once a second, a pause at once, and a stop overtakes nothing', async () => {
  TransferSync.start('Transfers', 'a.pdf', 'Sending 1%', 1);
  TransferSync.update('a.pdf', 'Sending 2%', 2);
  expect(await shade()).toEqual(['Sending 1%']);
  TransferSync.update('a.pdf', 'Paused 2%', 2);
  expect(await shade()).toEqual(['Paused 2%']);
  TransferSync.update('a.pdf', 'Sending 2%', 2);
  TransferSync.stop();
  expect([await shade(), isProgressNoticeWanted()]).toEqual([[], false]);
});

test('a module is handed -1 for no percentage, and its failure goes no further', async () => {
  const start = jest.fn().mockRejectedValue(new Error('not from the background'));
  offerPlainModule('TransferSync', { start, stop: () => undefined });
  TransferSync.start('Transfers', 'a.pdf', 'Sending', null);
  TransferSync.stop();
  expect(await shade()).toEqual([]);
  expect(start).toHaveBeenCalledWith('Transfers', 'a.pdf', 'Sending', -1);
});
