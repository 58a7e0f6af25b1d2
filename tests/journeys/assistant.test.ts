// The assistant looks round by itself, but changes nothing without the technician's word.
import { expect, heard, openSession, test } from './session.ts';
import { button, close, openTool } from './tools.ts';

const TURN = '/assistant/agent/turn';

test('a proposed script runs once it is approved, and not when it is refused', async ({
  page,
  lab,
  computer,
}) => {
  test.slow();
  // Reads the latest turn sent to the service, afresh at each call. The messages come back as JSON
  // text, so a line break in them is a backslash and an n, which the expectations below spell as
  // \\n.
  const lastSaid = () => JSON.stringify(lab.hands.received('POST', TURN).at(-1)?.body.messages);
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Copilot', 'Troubleshooting copilot');
  // A question is settled once Approve can be pressed, which means that a proposal is waiting for
  // an answer.
  const ask = async (question: string) => {
    await sheet.getByRole('textbox').fill(question);
    await button(sheet, 'Diagnose').click();
    await expect(button(sheet, 'Approve')).toBeEnabled();
  };

  await ask('Nothing prints');
  await expect(sheet.getByText('Changes the system')).toBeVisible();
  await expect(sheet.getByText('Restart-Service Spooler -Force')).toBeVisible();
  await button(sheet, 'Show details').last().click();
  await expect(sheet.getByText('FILE Letter to the printer.txt 28 o')).toBeVisible();
  expect(lastSaid()).toContain('Computer: NORTHWIND-07');
  // The assistant has already looked at the computer by now, yet no script that needs approval has
  // reached it.
  expect(await heard(computer, 'run_approved_script')).toEqual([]);

  await button(sheet, 'Approve').click();
  await expect(sheet.getByText('Success — Exit code : 0')).toBeVisible();
  await expect(sheet.getByText('has been restarted')).toBeInViewport();
  expect(lastSaid()).toContain('exit=0\\nstdout:\\nThe print queue runs again.\\nstderr:\\n(vide)');
  // Polled, because the record may reach the service after the result is on the screen.
  await expect.poll(() => lab.world.audit).toHaveLength(1);

  await ask('It is stuck again');
  await button(sheet, 'Reject').click();
  await expect(sheet.getByText('Script rejected — not run.')).toBeVisible();
  await expect(sheet.getByText('Nothing was changed.')).toBeVisible();
  expect(lastSaid()).toContain('Le technicien a REFUSÉ');
  // Still the one run from the first approval; the refused script added nothing, and the record
  // below has no second entry either.
  expect(await heard(computer, 'run_approved_script')).toHaveLength(1);
  expect(lab.world.audit.map(({ said }) => said)).toEqual([
    {
      name: expect.stringMatching(/^Copilote — .* restarts the print queue/),
      source: 'ai',
      shell: 'powershell',
      exit: 0,
      machineClientId: computer.clientId,
    },
  ]);
});

test('a repair whose answer goes with the line is not said to have failed, and does not run twice', async ({
  page,
  lab,
  computer,
}) => {
  test.slow();
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Copilot', 'Troubleshooting copilot');
  await sheet.getByRole('textbox').fill('Nothing prints');
  await button(sheet, 'Diagnose').click();
  await expect(button(sheet, 'Approve')).toBeEnabled();

  // Set after the proposal is there, so the slow and lost answer falls on the repair and not on
  // the diagnosis.
  await computer.change({ answerAfterMs: 20_000, losesAnswer: 1 });
  await button(sheet, 'Approve').click();
  await expect(sheet.getByText(/^No answer came/)).toBeVisible({ timeout: 90_000 });
  // Answers come quickly again from here, or the assistant's look at the computer would be held up
  // as well.
  await computer.change({ answerAfterMs: 300, losesAnswer: 0 });
  // The assistant waits until it can look.
  await expect(sheet.getByText('The repair may have run')).toContainText('Computer: NORTHWIND-07', {
    timeout: 60_000,
  });
  // The assistant is told that no answer came, and the single run below shows that it didn't send
  // the script a second time.
  expect(JSON.stringify(lab.hands.received('POST', TURN).at(-1)?.body)).toContain('SANS RÉPONSE');
  expect(await heard(computer, 'run_approved_script')).toHaveLength(1);
  // On record it has no exit code, for it didn't fail.
  await expect
    .poll(() => lab.world.audit.map(({ said }) => said))
    .toEqual([
      {
        name: expect.stringContaining('restarts the print queue'),
        source: 'ai',
        shell: 'powershell',
        machineClientId: computer.clientId,
      },
    ]);

  // The summary is opened after the diagnosis has been cleared, so the unknown outcome must have
  // been kept outside the conversation.
  await button(sheet, 'New diagnosis').click();
  await close(sheet);
  const summary = await openTool(page, 'Session summary', 'Session summary');
  await expect(summary).toContainText('résultat inconnu');
});
