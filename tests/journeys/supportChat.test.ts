// The support assistant answers as long as it may, and then says where to write.
import { expect, signIn, test } from './journey.ts';
import { press } from './session.ts';

test('the talk outlasts its sheet, and ends at the e-mail address', async ({ page, lab }) => {
  lab.world.supportQuota = 2;
  const sheet = page.getByRole('dialog', { name: 'Support' });
  const line = sheet.getByRole('textbox');
  await signIn(page);
  await press(page, 'Support');
  await line.fill('How do I wake a computer?');
  await press(page, 'Send');
  await expect(sheet.getByText('A computer that is off can be woken')).toBeVisible();

  await line.fill('And my password?');
  await press(page, 'Close');
  await press(page, 'Support');
  await expect(sheet.getByText('A computer that is off can be woken')).toBeVisible();
  await press(page, 'Talk to a person');
  await expect(sheet.getByText('I have passed this on')).toBeVisible();
  await expect(line).toHaveValue('And my password?');

  await press(page, 'Send');
  await expect(sheet.getByRole('alert')).toContainText("You've reached the question limit");
  await expect(sheet.getByRole('link')).toHaveText('support@tresolva.example');
  await press(page, 'Close');
  await press(page, 'Support');
  await expect(sheet.getByText('And my password?')).toBeVisible();
  await expect(sheet.getByRole('alert')).toBeHidden();
});
