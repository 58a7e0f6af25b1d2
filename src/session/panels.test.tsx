// What the panels show of the remote device, and what becomes of it when the connection does not last.
import { act, screen } from '@testing-library/react-native';
import { exportReceivedFile } from '#/files/phone/receivedFiles';
import { holdClock } from '../../tests/unit/holdClock';
import { openSession, press } from '../../tests/unit/openSession';

jest.mock('#/files/phone/receivedFiles', () => ({ exportReceivedFile: jest.fn() }));

holdClock();

const stats = {
  type: 'live_stats_snapshot',
  ...{ cpu_pct: 91.6, ram_used_mb: 6144, ram_total_mb: 16384, disk_free_gb: 9, disk_total_gb: 100 },
  ...{ net_up_bps: 1500, net_down_bps: 10 },
};
const quality = { type: 'quality_snapshot', bitrateKbps: 2400, fpsCap: 0, manual: true };

async function connected(...words: Parameters<Awaited<ReturnType<typeof openSession>>['say']>) {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' }, ...words);
  await press('More');
  session.heard();
  return session;
}

test('statistics are asked for again on a new channel, and old ones are not shown as live', async () => {
  const session = await connected();
  await press('Stats');
  expect(session.heard('live_stats')).toEqual([{ type: 'live_stats', on: true }]);
  await session.say(stats, { ...stats, cpu_pct: 'high' });
  for (const text of ['92 %', '6.0/16 Go', '9 Go free', '2 KB/s']) screen.getByText(text);

  await session.reopen();
  expect(screen.queryByText('92 %')).toBeNull();
  expect(session.heard('live_stats').at(-1)).toEqual({ type: 'live_stats', on: true });

  // Nobody says how often a device reports.
  await session.say(stats);
  await session.wait(60_000);
  expect(screen.getByText('92 %')).toBeTruthy();

  await press('More');
  await press('Stats');
  expect(session.heard('live_stats').at(-1)).toEqual({ type: 'live_stats', on: false });
  await session.say(stats);
  await press('More');
  await press('Stats');
  expect(screen.queryByText('92 %')).toBeNull();
});

test('the quality can be chosen before the first report, and follows the device’s own', async () => {
  const session = await connected();
  const chosen = () =>
    ['Auto', 'High', 'Medium', 'Low'].filter((name) =>
      screen.queryByRole('button', { name, selected: true }),
    );
  await press('Quality');
  await press('Low');
  expect(session.heard('quality_manual')).toEqual([{ type: 'quality_manual', level: 'low' }]);
  expect([chosen(), screen.queryByText('Video quality')]).toEqual([['Low'], null]);
  await session.say({ ...quality, manualLevel: 'high' });
  for (const text of ['2400 kbps', 'Native', 'Manual']) screen.getByText(text);
  expect(chosen()).toEqual(['High']);

  // The next connection would begin with "auto".
  session.heard();
  await session.reopen();
  expect(session.heard('quality_manual')).toEqual([{ type: 'quality_manual', level: 'high' }]);
});

test('a remote image stays until it is saved, and never goes with an older one', async () => {
  const session = await connected();
  const copy = (...png: number[]) =>
    act(() => session.client.onClipboardImage.tell(new Uint8Array(png)));
  const card = () => screen.queryByText('Image received from clipboard');
  const save = jest.mocked(exportReceivedFile);
  let finish = () => {};

  await copy(1);
  save.mockRejectedValueOnce(new Error('full'));
  await press('Save');
  expect(screen.getByText('Could not save the image')).toBeTruthy();
  expect(card()).toBeTruthy();

  save.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = () => resolve({ uri: 'gallery', location: 'gallery' });
    }),
  );
  await press('Save');
  await press('Save');
  expect(save).toHaveBeenCalledTimes(2);
  await copy(2);
  await act(async () => finish());
  expect(card()).toBeTruthy();

  save.mockResolvedValueOnce({ uri: 'content://a', location: 'downloads' });
  await press('Save');
  expect(screen.getByText('Saved to your receive folder')).toBeTruthy();
  expect(save).toHaveBeenLastCalledWith(
    new Uint8Array([2]),
    expect.stringMatching(/^clipboard_\d+\.png$/),
  );
  expect(card()).toBeNull();
});

test('the safety code is read out digit by digit, and only where somebody can compare it', async () => {
  const session = await openSession();
  const code = jest.spyOn(session.client, 'getSafetyCode').mockResolvedValue(null);
  await session.letIn({ type: 'host_info', platform: 'windows' });
  await press('More');
  await press('Safety code');
  expect(screen.getByText('Code unavailable')).toBeTruthy();

  code.mockResolvedValue('01234 56789 11111 22222 33333 44444');
  await act(() => session.peer().become('connected'));
  await session.wait();
  const spoken = '0 1 2 3 4, 5 6 7 8 9, 1 1 1 1 1, 2 2 2 2 2, 3 3 3 3 3, 4 4 4 4 4';
  expect(screen.getByLabelText(spoken)).toHaveTextContent(/01234 +56789 +11111/);

  await session.say({ type: 'host_auto_accept', enabled: true });
  expect(screen.queryByLabelText(spoken)).toBeNull();
});

test('a phone whose capture was not allowed again can be asked once more', async () => {
  const session = await openSession();
  await session.ask();
  const retry = jest.spyOn(session.client, 'retryConnection').mockResolvedValue();
  await session.signal('capture:reauth', { pending: true });
  expect(screen.getByText(/Someone needs to confirm on the device/)).toBeTruthy();
  await session.wait(90_000);
  await press('Retry');
  expect(retry).toHaveBeenCalledTimes(1);
  expect(screen.queryByText("The phone didn't confirm screen sharing")).toBeNull();
});
