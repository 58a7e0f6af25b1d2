// What a page shows of a remote machine, saved as a picture or a film. A browser lets a page draw its
// own pictures and videos only, not its buttons, so those are what is kept.
import type { AppModules } from '../modules/appModules';
import { standIn } from '../modules/standIns';
import { download } from '../storage/browserDownload';
import type { browserHostUpkeep } from './browserHostServices';

/** What costs the least comes first: it runs beside the session. */
const FILMS = ['video/webm;codecs=vp8', 'video/webm', 'video/mp4'];
const FRAMES_A_SECOND = 15;
/** What the soft keyboard hides is at least this high; less is one of the browser's own bars. */
const LEAST_KEYBOARD = 120;

type Recording = { recorder: MediaRecorder; film: Blob[]; stopPainting: () => void };
type Picture = HTMLCanvasElement | HTMLVideoElement;
type Area = { x: number; y: number; width: number; height: number };

let recording: Recording | null = null;

/** From the lowest up; the remote machine's own is the first. */
function shownPictures(): Picture[] {
  const all = document.querySelectorAll<Picture>('canvas, video');
  return [...all].filter((picture) => {
    const { width, height } = pixelsOf(picture);
    return width * height * picture.clientWidth * picture.clientHeight > 0;
  });
}

function pixelsOf(picture: Picture): { width: number; height: number } {
  return picture instanceof HTMLVideoElement
    ? { width: picture.videoWidth, height: picture.videoHeight }
    : picture;
}

/** Where the window shows the whole of a picture, in points. */
function placeOf(picture: Picture): Area {
  const box = picture.getBoundingClientRect();
  const pixels = pixelsOf(picture);
  const across = box.width / pixels.width;
  const down = box.height / pixels.height;
  const { objectFit } = getComputedStyle(picture);
  if (objectFit !== 'contain' && objectFit !== 'cover') return box;
  const scale = objectFit === 'contain' ? Math.min(across, down) : Math.max(across, down);
  const width = pixels.width * scale;
  const height = pixels.height * scale;
  return {
    x: box.x + (box.width - width) / 2,
    y: box.y + (box.height - height) / 2,
    width,
    height,
  };
}

/** The part of the window in which a picture shows. */
function visiblePart(picture: Picture): Area {
  const place = placeOf(picture);
  const x = Math.max(0, place.x);
  const y = Math.max(0, place.y);
  const width = Math.min(window.innerWidth, place.x + place.width) - x;
  const height = Math.min(window.innerHeight, place.y + place.height) - y;
  return { x, y, width, height };
}

/** A canvas for what shows of the picture, as sharp as the picture itself. */
function canvasFor(picture: Picture): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  const scale = pixelsOf(picture).width / placeOf(picture).width;
  const part = visiblePart(picture);
  canvas.width = Math.round(part.width * scale);
  canvas.height = Math.round(part.height * scale);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser has no canvas.');
  return context;
}

/** Paints what shows now, with all that lies over it. */
function paint(target: CanvasRenderingContext2D): void {
  const pictures = shownPictures();
  const { width, height } = target.canvas;
  target.resetTransform();
  target.fillStyle = 'black';
  target.fillRect(0, 0, width, height);
  if (!pictures[0]) return;
  const part = visiblePart(pictures[0]);
  const scale = Math.min(width / part.width, height / part.height);
  target.translate((width - part.width * scale) / 2, (height - part.height * scale) / 2);
  target.scale(scale, scale);
  for (const picture of pictures) {
    const place = placeOf(picture);
    target.drawImage(picture, place.x - part.x, place.y - part.y, place.width, place.height);
  }
}

function save(content: Blob, ending: string): { uri: string; name: string } {
  const name = `Tresolva ${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}.${ending}`;
  return { uri: download(content, name), name };
}

export const browserScreenRecord: Omit<AppModules['ScreenRecord'], keyof typeof browserHostUpkeep> =
  {
    async startRecording() {
      standIn('ScreenRecord').use('startRecording');
      const mimeType = FILMS.find((type) => globalThis.MediaRecorder?.isTypeSupported(type));
      const [picture] = shownPictures();
      if (recording || !picture || !mimeType || standIn('ScreenRecord').mood === 'refuses') {
        return { recording: recording !== null };
      }
      const context = canvasFor(picture);
      const timer = setInterval(() => paint(context), 1000 / FRAMES_A_SECOND);
      paint(context);
      const recorder = new MediaRecorder(context.canvas.captureStream(FRAMES_A_SECOND), {
        mimeType,
      });
      const film: Blob[] = [];
      recorder.addEventListener('dataavailable', ({ data }) => void film.push(data));
      recorder.start();
      recording = { recorder, film, stopPainting: () => clearInterval(timer) };
      // It starts with its first encoded picture; stopped before that, it would leave no film.
      await new Promise((resolve) => {
        for (const event of ['start', 'stop']) recorder.addEventListener(event, resolve);
      });
      if (recorder.state === 'inactive' && recording?.recorder === recorder) {
        recording.stopPainting();
        recording = null;
      }
      return { recording: recording !== null };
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
      const content = new Blob(film, { type: recorder.mimeType });
      return content.size > 0 ? save(content, content.type.includes('mp4') ? 'mp4' : 'webm') : null;
    },

    async captureScreenshot() {
      standIn('ScreenRecord').use('captureScreenshot');
      const [picture] = shownPictures();
      if (!picture || standIn('ScreenRecord').mood === 'refuses') return null;
      const context = canvasFor(picture);
      paint(context);
      const image = await new Promise<Blob | null>((resolve) => context.canvas.toBlob(resolve));
      return image && save(image, 'png');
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
