// What a page shows of a remote machine, saved as a picture or a film. A browser lets a page draw its
// own pictures and videos only, not its buttons, so those are what is kept.
import type { AppModules } from './appModules';
import { download } from './browserDownload';
import { standIn } from './standIns';

const FILMS = ['video/webm;codecs=vp9', 'video/webm', 'video/mp4'];
const FRAMES_A_SECOND = 30;
/** What the soft keyboard hides is at least this high; less is one of the browser's own bars. */
const LEAST_KEYBOARD = 120;

type Recording = { recorder: MediaRecorder; film: Blob[]; stopPainting: () => void };

let recording: Recording | null = null;

function shownPictures(): (HTMLCanvasElement | HTMLVideoElement)[] {
  const all = document.querySelectorAll<HTMLCanvasElement | HTMLVideoElement>('canvas, video');
  return [...all].filter((picture) => {
    const { width, height } = picture.getBoundingClientRect();
    const [ownWidth, ownHeight] = sizeOf(picture);
    return width * height * ownWidth * ownHeight > 0;
  });
}

function sizeOf(picture: HTMLCanvasElement | HTMLVideoElement): [width: number, height: number] {
  return picture instanceof HTMLVideoElement
    ? [picture.videoWidth, picture.videoHeight]
    : [picture.width, picture.height];
}

/** Paints each picture where the window shows it. */
function paint(target: CanvasRenderingContext2D): void {
  const { canvas } = target;
  target.fillStyle = 'black';
  target.fillRect(0, 0, canvas.width, canvas.height);
  const scale = canvas.width / window.innerWidth;
  for (const picture of shownPictures()) {
    const box = picture.getBoundingClientRect();
    const [width, height] = sizeOf(picture);
    const fits = [box.width / width, box.height / height];
    const { objectFit } = getComputedStyle(picture);
    const [across = 1, down = 1] =
      objectFit === 'contain'
        ? fits.fill(Math.min(...fits))
        : objectFit === 'cover'
          ? fits.fill(Math.max(...fits))
          : fits;
    const x = box.x + (box.width - width * across) / 2;
    const y = box.y + (box.height - height * down) / 2;
    target.save();
    target.beginPath();
    target.rect(box.x * scale, box.y * scale, box.width * scale, box.height * scale);
    target.clip();
    target.drawImage(picture, x * scale, y * scale, width * across * scale, height * down * scale);
    target.restore();
  }
}

function makeCanvas(): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(window.innerWidth * window.devicePixelRatio);
  canvas.height = Math.round(window.innerHeight * window.devicePixelRatio);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser has no canvas.');
  return context;
}

function save(content: Blob, ending: string): { uri: string; name: string } {
  const name = `Tresolva ${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}.${ending}`;
  return { uri: download(content, name), name };
}

export const browserScreenRecord: AppModules['ScreenRecord'] = {
  async startRecording() {
    standIn('ScreenRecord').use('startRecording');
    const mimeType = FILMS.find((type) => globalThis.MediaRecorder?.isTypeSupported(type));
    if (recording || !mimeType || standIn('ScreenRecord').mood === 'refuses') {
      return { recording: recording !== null };
    }
    const context = makeCanvas();
    const timer = setInterval(() => paint(context), 1000 / FRAMES_A_SECOND);
    paint(context);
    const recorder = new MediaRecorder(context.canvas.captureStream(FRAMES_A_SECOND), { mimeType });
    const film: Blob[] = [];
    recorder.addEventListener('dataavailable', ({ data }) => void film.push(data));
    recorder.start();
    recording = { recorder, film, stopPainting: () => clearInterval(timer) };
    return { recording: true };
  },

  async stopRecording() {
    standIn('ScreenRecord').use('stopRecording');
    const finished = recording;
    recording = null;
    if (!finished) return null;
    const { recorder, film, stopPainting } = finished;
    stopPainting();
    await new Promise((resolve) => {
      recorder.addEventListener('stop', resolve);
      recorder.stop();
    });
    const type = recorder.mimeType;
    return save(new Blob(film, { type }), type.includes('mp4') ? 'mp4' : 'webm');
  },

  async captureScreenshot() {
    standIn('ScreenRecord').use('captureScreenshot');
    if (shownPictures().length === 0 || standIn('ScreenRecord').mood === 'refuses') return null;
    const context = makeCanvas();
    paint(context);
    const picture = await new Promise<Blob | null>((resolve) => context.canvas.toBlob(resolve));
    return picture && save(picture, 'png');
  },

  async setSoftInputAdjustNothing(on) {
    standIn('ScreenRecord').use(`setSoftInputAdjustNothing ${on}`);
  },

  async forceShowKeyboard() {
    standIn('ScreenRecord').use('forceShowKeyboard');
  },

  async forceHideKeyboard() {
    standIn('ScreenRecord').use('forceHideKeyboard');
  },

  async getImeInsetHeight() {
    const { visualViewport } = window;
    if (!visualViewport) return 0;
    const hidden = window.innerHeight - visualViewport.height * visualViewport.scale;
    return hidden < LEAST_KEYBOARD ? 0 : hidden;
  },
};
