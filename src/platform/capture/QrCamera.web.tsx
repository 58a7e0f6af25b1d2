// The browser's camera, read for QR codes while it shows. `play.scan` shows it a text in place of a
// printed code.
import type readQrCode from 'jsqr';
import { useEffect, useEffectEvent, useRef } from 'react';
import { offerPlay, standIn } from '../modules/standIns';

const LOOK_EVERY_MS = 150;
/** Codes fill much of the picture, so a small one does, and is read quickly. */
const LONGEST_SIDE = 640;
const BACK_CAMERA: MediaStreamConstraints = { video: { facingMode: 'environment' } };

const readers = new Set<(text: string) => void>();
offerPlay('scan', (text: string) => {
  for (const reader of readers) reader(text);
});

function stop(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** Whether the app may use the camera; asks the user when they have not decided yet. */
export async function askForCamera(): Promise<boolean> {
  const camera = standIn('camera');
  try {
    camera.use('ask');
    if (camera.mood !== 'works') return false;
    stop(await navigator.mediaDevices.getUserMedia(BACK_CAMERA));
    return true;
  } catch {
    return false;
  }
}

function codeIn(
  video: HTMLVideoElement,
  canvas: HTMLCanvasElement,
  read: typeof readQrCode,
): string | undefined {
  const { videoWidth, videoHeight } = video;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(videoWidth, videoHeight, 1));
  canvas.width = Math.round(videoWidth * scale);
  canvas.height = Math.round(videoHeight * scale);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context || canvas.width === 0 || canvas.height === 0) return undefined;
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  const picture = context.getImageData(0, 0, canvas.width, canvas.height);
  return read(picture.data, picture.width, picture.height, { inversionAttempts: 'dontInvert' })
    ?.data;
}

export function QrCamera({ onRead }: { onRead: (text: string) => void }) {
  const video = useRef<HTMLVideoElement>(null);
  const tell = useEffectEvent(onRead);

  useEffect(() => {
    let closed = false;
    let opened: MediaStream | undefined;
    const canvas = document.createElement('canvas');
    const reader = (text: string) => tell(text);
    readers.add(reader);

    let look: ReturnType<typeof setInterval> | undefined;
    // Loaded when the first camera opens, so that the app itself opens sooner.
    void import('jsqr').then(({ default: read }) => {
      if (closed) return;
      look = setInterval(() => {
        const text = video.current && codeIn(video.current, canvas, read);
        if (text) tell(text);
      }, LOOK_EVERY_MS);
    });

    navigator.mediaDevices.getUserMedia(BACK_CAMERA).then(
      (stream) => {
        if (closed || !video.current) return stop(stream);
        opened = stream;
        video.current.srcObject = stream;
      },
      // The user has just allowed it; without a picture there is still the way back.
      () => undefined,
    );
    return () => {
      closed = true;
      readers.delete(reader);
      clearInterval(look);
      if (opened) stop(opened);
    };
  }, []);

  return (
    <video
      ref={video}
      autoPlay
      muted
      playsInline
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'cover' }}
    />
  );
}
