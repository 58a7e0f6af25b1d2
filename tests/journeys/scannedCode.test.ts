// The quickest way to a machine nearby: its code, scanned from its screen.
import { expect, signIn, test } from './journey.ts';

test('a scanned machine of the list is connected to, any other code is passed over', async ({
  page,
}) => {
  // Run as a string in the page, where `tresolva` is a global. The text is put between single
  // quotes, so it must not contain one.
  const scan = (text: string) => page.evaluate(`tresolva.play.scan('${text}')`);
  const scanner = page.getByRole('dialog', { name: 'Point the camera' });
  const openScanner = async () => {
    await page.getByRole('button', { name: 'Scan a QR code' }).click();
    // Goes on only when the camera's film is playing, so that a code is never shown to a scanner
    // that is still starting.
    await expect(scanner.locator('video')).toHaveJSProperty('paused', false);
  };
  await signIn(page);
  await openScanner();
  await scan('https://tresolva.example');
  await expect(scanner).toBeVisible();

  // The form is right but no machine of the list has this ID, so the scanner closes and a dialog
  // says so. It has to be dismissed before scanning again.
  await scan('zqr://connect/999999999');
  await expect(scanner).toBeHidden();
  await page.getByRole('dialog', { name: 'Unknown device' }).getByRole('button').click();

  await openScanner();
  await scan('zqr://connect/210000002');
  // This ID is in the list, so the list gives way to the connection without a further question.
  await expect(page.getByRole('heading', { name: 'My devices' })).toBeHidden();
});
