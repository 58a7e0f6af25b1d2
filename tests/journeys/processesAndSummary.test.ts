// What was done to processes and services is asked first, and stands in the summary afterwards.
import { expect, openSession, press, test } from './session.ts';
import { button, card, close, openTool } from './tools.ts';

test('an ended process and a restarted service are in the summary, a password is not', async ({
  page,
  lab,
  computer,
}) => {
  test.slow();
  // Messages that only ask for a list are left out, so what remains is what was really changed, in
  // the order of arrival.
  const changes = async () =>
    (await computer.look()).received
      .filter(
        ({ channel, message }) => channel === 'procs' && !JSON.stringify(message).includes('list_'),
      )
      .map(({ message }) => message);
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Processes & services', 'Processes & services');
  const row = (name: string) => sheet.getByRole('listitem', { name, exact: true });

  // Capitals on purpose: the search must find notes.exe all the same.
  await sheet.getByRole('textbox').fill('NOTES');
  await button(row('notes.exe'), 'Terminate').click();
  const question = card(page, 'Terminate process "notes.exe" (PID 1276)?');
  await expect(question).toBeVisible();
  // Nothing may have been sent while the question is still open.
  expect(await changes()).toEqual([]);
  await button(question, 'Confirm').click();
  // The search for NOTES still applies, so the list is empty as soon as the process is gone.
  await expect(sheet.getByText('No results.')).toBeVisible();

  await button(sheet, 'Services').click();
  // The search goes by the displayed name, "Print queue", while the row is found by the service's
  // own name, Spooler.
  await sheet.getByRole('textbox').fill('print queue');
  await button(row('Spooler'), 'Restart').click();
  await button(card(page, 'Restart service "Print queue"?'), 'Confirm').click();
  await button(row('Spooler'), 'Startup, Automatic').click();
  await press(page, 'Manual');
  await button(card(page, 'Set service "Print queue" to Manual startup?'), 'Confirm').click();
  // The button's name carries the current mode. Its change is awaited first, because the list of
  // changes is then read just once, without polling.
  await expect(button(row('Spooler'), 'Startup, Manual')).toBeVisible();
  expect(await changes()).toEqual([
    { t: 'kill', pid: 1276, viewerId: 'viewer' },
    { t: 'svc', name: 'Spooler', action: 'restart', viewerId: 'viewer' },
    { t: 'svc_startup', name: 'Spooler', startup: 'manual' },
  ]);
  // The audit entry also keeps the mode that was replaced, which the message to the computer
  // doesn't carry.
  await expect.poll(() => lab.world.audit[0]?.said).toMatchObject({ previous: 'automatic' });
  await close(sheet);

  const chat = await openTool(page, 'Chat', 'Session chat');
  await chat.getByRole('textbox').fill('Your new password is: quiet-harbour');
  await button(chat, 'Send').click();
  await close(chat);

  const summary = await openTool(page, 'Session summary', 'Session summary');
  await expect(summary).toContainText('kill : 1276');
  await expect(summary).toContainText('svc : Spooler');
  await expect(summary).toContainText('Technicien : Your new password is: [secret masqué]');
  // Hiding the password on the screen is not enough: no digest in a request's body may hold it
  // either. Requests without a digest come out as null and do no harm here.
  expect(JSON.stringify(lab.hands.requests.map(({ body }) => body.digest))).not.toContain(
    'quiet-harbour',
  );
});
