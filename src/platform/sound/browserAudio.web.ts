// Plays a remote device's sound in a browser, and captures the drawn phone's: packets of 16-bit
// samples, one channel, 48,000 a second.
import { bytesToBase64 } from '#/common/base64';
import type { AppModules } from '../modules/appModules';
import { sendDeviceEvent } from '../modules/deviceEvents';
import { standIn } from '../modules/standIns';

const RATE = 48_000;
/** What arrives unevenly is evened out by this much; more than the limit behind, sound is dropped. */
const HEAD_START_S = 0.08;
const LONGEST_QUEUE_S = 0.5;

let player: AudioContext | null = null;
let playedUntil = 0;
let isCapturing = false;

function samplesOf(base64: string): Float32Array<ArrayBuffer> {
  const bytes = Uint8Array.from(atob(base64), (char) => char.charCodeAt(0));
  const view = new DataView(bytes.buffer);
  return Float32Array.from(
    { length: bytes.length >> 1 },
    (_, index) => view.getInt16(index * 2, true) / 32_768,
  );
}

/** A short note from the drawn phone, for whoever captures its sound; `loudness` is 0 to 1. */
export function soundNote(hertz: number, loudness: number): void {
  if (!isCapturing) return;
  const length = RATE / 10;
  const samples = Int16Array.from({ length }, (_, at) => {
    return Math.sin((2 * Math.PI * hertz * at) / RATE) * (1 - at / length) * loudness * 16_000;
  });
  sendDeviceEvent('ZqrAudioPacket', bytesToBase64(new Uint8Array(samples.buffer)));
}

export const browserAudio: AppModules['ZqrAudio'] = {
  isCaptureAvailable: async () => standIn('ZqrAudio').obeys('isCaptureAvailable'),

  async startCapture() {
    isCapturing = standIn('ZqrAudio').obeys('startCapture');
    return isCapturing;
  },

  async stopCapture() {
    isCapturing = false;
    standIn('ZqrAudio').use('stopCapture');
  },

  async startPlayer() {
    const { mood } = standIn('ZqrAudio');
    standIn('ZqrAudio').use('startPlayer');
    if (mood === 'refuses') return false;
    player ??= new AudioContext({ sampleRate: RATE });
    return true;
  },

  writePacket(base64) {
    const samples = samplesOf(base64);
    if (!player || samples.length === 0) return;
    const now = player.currentTime;
    if (playedUntil > now + LONGEST_QUEUE_S) return;
    const buffer = player.createBuffer(1, samples.length, RATE);
    buffer.copyToChannel(samples, 0);
    const source = player.createBufferSource();
    source.buffer = buffer;
    source.connect(player.destination);
    const start = playedUntil > now ? playedUntil : now + HEAD_START_S;
    source.start(start);
    playedUntil = start + buffer.duration;
  },

  async stopPlayer() {
    standIn('ZqrAudio').use('stopPlayer');
    const closing = player;
    player = null;
    playedUntil = 0;
    await closing?.close();
  },
};
