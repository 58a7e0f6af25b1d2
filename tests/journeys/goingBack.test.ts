// Finding one's way in a session on a small phone: by its bar, and by the back button.
import { expectSignedIn } from './journey.ts';
import { expect, openSession, press, test } from './session.ts';
import { button, card, openTool } from './tools.ts';

test.use({ viewport: { width: 360, height: 640 } });

test('the whole bar is in sight, and back takes away one thing at a time', async ({
  page,
  computer,
}) => {
  const back = () => page.evaluate('tresolva.play.back()');
  await openSession(page, 'nothing');
  for (const name of ['Cursor', 'Keyboard', 'System', 'Exit full screen', 'More', 'Quit']) {
    const tool = page.getByRole('button', { name, exact: true });
    await expect(tool).toBeInViewport({ ratio: 0.99 });
  }

  await press(page, 'More');
  await press(page, 'Annotate');
  const drawingTools = page.getByRole('toolbar', { name: 'Annotate' });
  const sheet = await openTool(page, 'Scripts', 'Script Library');
  await button(sheet, 'Run').first().click();
  for (const uppermost of [card(page, 'Run script?'), sheet, drawingTools]) {
    await expect(uppermost).toBeVisible();
    await back();
    await expect(uppermost).toBeHidden();
  }

  await computer.order({ name: 'endSessions' });
  await expect(page.getByRole('heading', { name: 'The host ended the session' })).toBeVisible();
  await back();
  await expectSignedIn(page);
});
