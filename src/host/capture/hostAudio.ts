// What the phone plays goes to the viewers of its screen. Without it the run goes on, silent.
import { sleep } from '#/common/sleep';
import { askToRecordSound, mayRecordSound } from '#/platform/capture/media';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';

// The sound hangs on the screen's capture, which may need a moment more.
const ATTEMPTS = 5;
const RETRY_MS = 400;

export async function askForHostAudio(): Promise<void> {
  if (await ZqrAudio.isCaptureAvailable()) await askToRecordSound().catch(() => undefined);
}

export async function startHostAudioWithRetry(
  captureDead: () => boolean,
  life: AbortSignal,
): Promise<void> {
  if (!ZqrAudio.isAvailable()) return;
  if (!(await ZqrAudio.isCaptureAvailable())) {
    return console.log('[HOST] audio: AudioPlaybackCapture indisponible (API < 29)');
  }
  if (!(await mayRecordSound().catch(() => false))) {
    return console.log('[HOST] audio: permission RECORD_AUDIO non accordée — session sans son');
  }
  for (let attempt = 1; attempt <= ATTEMPTS && !life.aborted; attempt++) {
    if (captureDead()) {
      return console.log(
        '[HOST] audio: capture morte — le son reprendra avec la nouvelle autorisation Android',
      );
    }
    if (await ZqrAudio.startCapture()) {
      // The run's own stop may have reached the recorder before it had started.
      if (life.aborted) return ZqrAudio.stopCapture();
      return console.log('[HOST] capture audio du téléphone démarrée (Opus 48 kHz)');
    }
    if (attempt < ATTEMPTS) await sleep(RETRY_MS, life);
  }
  if (life.aborted) return;
  console.log(
    '[HOST] audio: capture non démarrée (projection absente ou encodeur indisponible) — session sans son',
  );
}
