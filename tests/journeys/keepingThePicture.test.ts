// What a viewer keeps of a session: a screenshot, and a film of what was shown.
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, openSession, test } from './session.ts';

/** Presses the button, and gives the file that it saves. */
async function savedBy(page: Page, button: string): Promise<string> {
  // The wait is set up before the click. A download that starts while nobody listens would be
  // missed, and the wait would run into its timeout.
  const saving = page.waitForEvent('download');
  await page.getByRole('button', { name: button, exact: true }).click();
  // `path()` resolves only when the download has finished, so the read gets the whole file. Base64
  // makes it a plain string, which can be handed into the page and put into a data URL there.
  const file = await readFile(await (await saving).path());
  return file.toString('base64');
}

/** The size of a picture, or of a film's first one, and whether it shows the white notes. */
function look(page: Page, type: 'image/png' | 'video/webm', content: string) {
  return page.evaluate(
    async ([type, content]) => {
      const address = `data:${type};base64,${content}`;
      const canvas = document.createElement('canvas');
      const context = canvas.getContext('2d');
      if (type === 'image/png') {
        const picture = new Image();
        picture.src = address;
        // Until the picture is decoded its natural size may still be 0, and there would be nothing
        // to draw.
        await picture.decode();
        // Setting a canvas's width or height wipes it, so the size is set before the drawing, here
        // and for the film.
        Object.assign(canvas, { width: picture.naturalWidth, height: picture.naturalHeight });
        context?.drawImage(picture, 0, 0);
      } else {
        const film = document.createElement('video');
        Object.assign(film, { src: address, muted: true });
        // Asked for before `play()`, so that the very first picture counts. Once it is there, the
        // film also knows its width and height.
        const firstPicture = new Promise((resolve) => film.requestVideoFrameCallback(resolve));
        await film.play();
        await firstPicture;
        Object.assign(canvas, { width: film.videoWidth, height: film.videoHeight });
        context?.drawImage(film, 0, 0);
      }
      // One pixel is enough, at a place where the white notes lie. Outside a smaller canvas it
      // would read as 0, as it does without a context, so both give `isWhite: false`.
      const [red = 0] = context?.getImageData(400, 400, 1, 1).data ?? [];
      return { width: canvas.width, height: canvas.height, isWhite: red > 240 };
    },
    [type, content] as const,
  );
}

test('a screenshot and a film are as sharp as the remote picture', async ({ page }) => {
  test.slow();
  await openSession(page, 'nothing');
  const whole = { width: 1920, height: 1080, isWhite: true };
  await page.getByRole('button', { name: 'More' }).click();
  const screenshot = await savedBy(page, 'Screenshot');
  expect(await look(page, 'image/png', screenshot)).toEqual(whole);

  await page.getByRole('button', { name: 'Record', exact: true }).click();
  // Stop is pressed only after the page itself says that it is recording.
  await expect(page.getByText('REC', { exact: true })).toBeVisible();
  expect(await look(page, 'video/webm', await savedBy(page, 'Stop'))).toEqual(whole);
});
