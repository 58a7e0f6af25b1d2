import { act, fireEvent, screen } from '@testing-library/react-native';
import { asObject } from '#/common/json';
import { holdClock } from '../../tests/unit/holdClock';
import { openSession, press } from '../../tests/unit/openSession';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../tests/unit/appState'));
holdClock();

test('a summary tells of every repair, for as long as the session lasted, in the phone’s own time', async () => {
  // Tokyo.
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-540);
  jest.setSystemTime(new Date('2026-03-01T20:00:00Z'));
  const session = await openSession();
  const organization = (id: string, role: string) => ({ role, organization: { id, name: id } });
  const organizations = {
    status: 200,
    body: [organization('North', 'owner'), organization('South', 'admin')],
  };
  session.service.on('GET /organizations', organizations);
  for (const { call, answer } of [...session.service.requests]) {
    if (call === 'GET /organizations') answer(organizations);
  }
  await session.ask();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  await session.wait();
  const answer = async (body: object) => {
    await act(() =>
      session.service.last('POST /assistant/agent/turn').answer({ status: 200, body }),
    );
    await session.wait(1000);
  };

  await press('More');
  await press('Copilot');
  await session.wait(1000);
  await press('South');
  await fireEvent.changeText(screen.getByLabelText('Describe the problem…'), 'Nothing prints');
  await press('Diagnose');
  await answer({
    message: { toolCall: { tool: 'run_script', args: { script: 'x', why: 'queue' } } },
  });
  await press('Approve');
  await session.say({ type: 'run_script_result', requestId: 'run-1', exit: 0 });
  await answer({ message: { answer: 'It prints.' } });
  await press('New diagnosis');
  expect(screen.queryByText('It prints.')).toBeNull();
  await press('Close');

  await session.wait(60_000);
  // Lost, and not brought back.
  await act(() => session.peer().become('disconnected'));
  await session.wait(60_000);
  await act(() => session.signal('session:ended', undefined));
  await session.wait(30 * 60_000);
  await press('More');
  await press('Session summary');
  const { digest } =
    asObject(session.service.last('POST /assistant/organizations/South/summary').body) ?? {};
  expect(digest).toContain('Début : 2026-03-02T05:00:00.000+09:00\nDurée : 1m');
  expect(digest).toContain('Script approuvé et exécuté (powershell) — raison : queue');
});
