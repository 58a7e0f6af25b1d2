// The address book: a contact is written, shared, used and changed, by those who may.
import { COMPUTER_ID, TWO_STEP } from '../../lab/service/seed.ts';
import { signInWith } from './host.ts';
import { signIn } from './journey.ts';
import { expect, press, test } from './session.ts';

test('a shared contact leads to its computer, keeps an emptied field empty, and is only read by a viewer', async ({
  page,
  anotherPhone,
  lab,
}) => {
  test.slow();
  const row = page.getByRole('group', { name: 'Dana Weiss' });
  const email = page.getByRole('textbox', { name: 'Email (optional)' });
  await signInWith(page);
  await press(page, 'Contacts');
  await press(page, 'Add contact');
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Dana Weiss');
  await page.getByRole('textbox', { name: 'Device ID' }).fill('100 200 300');
  await email.fill('dana@');
  await press(page, 'Save');
  await expect(page.getByText(/: This is no e-mail address\.$/)).toBeVisible();
  await email.fill('dana@example.org');
  await press(page, 'Save');
  await expect(row).toContainText(`${COMPUTER_ID} · dana@example.org`);

  await row.getByRole('button', { name: 'Edit contact' }).click();
  await page.getByRole('radio', { name: 'Shared with Northwind Clinic' }).click();
  await press(page, 'Save');
  await expect(row).toContainText('Northwind Clinic');

  await row.getByRole('button', { name: 'Connect' }).click();
  await expect(page.getByText(/^Connected to/)).toBeVisible();
  await press(page, 'Quit');

  await press(page, 'Contacts');
  await row.getByRole('button', { name: 'Edit contact' }).click();
  await email.fill('');
  await press(page, 'Save');
  await expect(row).not.toContainText('dana@');
  await page.reload();
  await press(page, 'Contacts');
  await row.getByRole('button', { name: 'Edit contact' }).click();
  await expect(email).toHaveValue('');

  Object.assign(lab.world.accountOf(TWO_STEP) ?? {}, { secondFactor: null });
  const colleague = await anotherPhone();
  await signIn(colleague, TWO_STEP);
  await press(colleague, 'Contacts');
  const shared = colleague.getByRole('group', { name: 'Dana Weiss' });
  await expect(shared).toContainText('Northwind Clinic');
  await expect(shared.getByRole('button', { name: /^(Edit|Delete)/ })).toHaveCount(0);
  await shared.getByRole('button', { name: 'View contact' }).click();
  await expect(colleague.getByRole('textbox', { name: 'Name', exact: true })).not.toBeEditable();
  await expect(colleague.getByRole('radio', { checked: true })).toHaveText(/Northwind Clinic/);
  await expect(colleague.getByRole('radio', { disabled: true })).toHaveCount(2);
  await expect(colleague.getByRole('button', { name: 'Save' })).toHaveCount(0);
});
