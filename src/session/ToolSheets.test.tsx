import { act, screen } from '@testing-library/react-native';
import { holdClock } from '../../tests/unit/holdClock';
import { openSession, press } from '../../tests/unit/openSession';

holdClock();

test('the tools work in a session without a picture, and its summary knows what they did', async () => {
  const session = await openSession({ toolsOnly: true });
  const memberships = [{ role: 'admin', organization: { id: 'o', name: 'North' } }];
  await act(() =>
    session.service.last('GET /organizations').answer({ status: 200, body: memberships }),
  );
  await session.letIn();
  const start = new Date().toISOString().replace('Z', '\\+00:00');
  for (const name of ['More', 'Scripts', 'Run', 'Run']) await press(name);
  await session.say({ type: 'run_script_result', requestId: 'run-1', exit: 0 });
  await session.wait();
  expect(screen.getByText('Success — Exit code: 0')).toBeOnTheScreen();

  await session.wait(60_600);
  for (const name of ['More', 'Session summary']) await press(name);
  await session.wait();
  expect(session.service.last('POST /assistant/organizations/o/summary').body).toMatchObject({
    digest: expect.stringMatching(
      `Début : ${start}\nDurée : 1m 1s\n\n## SCRIPTS.*\n.* Check system files \\(SFC\\) \\(succès\\)\n$`,
    ),
  });
});

test('view only holds in the terminal too, and the sheet says so', async () => {
  const session = await openSession();
  await session.letIn();
  for (const name of ['More', 'View only', 'Terminal']) await press(name);
  await session.wait();
  expect(screen.getAllByText("View only — your input isn't sent")).toHaveLength(2);
  expect(screen.getByLabelText('Command… (Enter)').props.editable).toBe(false);
  for (const name of ['Send', '^C']) expect(screen.getByRole('button', { name })).toBeDisabled();
});

test.each(['Files', 'Terminal'])(
  '%s tells a session to wait for from one that is over',
  async (name) => {
    const session = await openSession();
    await session.letIn();
    for (const button of ['More', name]) await press(button);
    await session.drop();
    // Over the picture, in the top bar, and in the sheet that may hide both.
    expect(screen.getAllByText('Reconnecting…')).toHaveLength(3);
    await session.reopen();
    await session.say({ type: 'session_ended_by_host' });
    expect(screen.getAllByText('Session ended')).toHaveLength(2);
  },
);
