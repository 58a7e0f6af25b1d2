// The host's pulse. Timers stop while the app is in the background, so the native part beats once a
// second and every duty catches up on the beat. Where no native beat comes, a timer beats instead.
import { asNumber, asObject } from '#/common/json';
import { Timer } from '#/common/Timer';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';

const HOST_HEARTBEAT_MS = 1000;
const HOST_HEARTBEAT_LOG_MS = 30_000;

/** Whether the native part is there to beat, the one clock that runs on in the background. */
export const HAS_NATIVE_HEARTBEAT = ScreenRecord.isAvailable;

type HeartbeatTarget = (now: number) => void;

/** Whether a timer has missed its time by more than a beat, or the clock was set back. */
export function isOverdue(last: number, intervalMs: number, now: number): boolean {
  const passed = now - last;
  return passed < 0 || passed >= intervalMs + HOST_HEARTBEAT_MS;
}

/** Calls every target about once a second, until the function that it gives is called. */
export function startHostHeartbeat(targets: HeartbeatTarget[]): () => void {
  const receive = createHostHeartbeatReceiver(targets);
  let lastNativeBeatAt = 0;
  const subscription = ScreenRecord.onHostHeartbeat((beat) => {
    lastNativeBeatAt = Date.now();
    receive(beat);
  });
  const ownBeat = new Timer();
  ownBeat.repeat(HOST_HEARTBEAT_MS, () => {
    if (isOverdue(lastNativeBeatAt, HOST_HEARTBEAT_MS, Date.now())) callAll(targets, Date.now());
  });
  void ScreenRecord.setHostKeepAlive(true);
  return () => {
    ownBeat.stop();
    void ScreenRecord.setHostKeepAlive(false);
    subscription.remove();
  };
}

function createHostHeartbeatReceiver(targets: HeartbeatTarget[]): (beat: unknown) => void {
  let beats = 0;
  let errors = 0;
  let loggedAt = Number.NEGATIVE_INFINITY;
  return (beat) => {
    const now = Date.now();
    beats += 1;
    errors += callAll(targets, now);
    if (Math.abs(now - loggedAt) < HOST_HEARTBEAT_LOG_MS) return;
    const seq = asNumber(asObject(beat)?.seq) ?? '?';
    const failed = errors > 0 ? `, ${errors} cible(s) en erreur` : '';
    console.info(
      `[HOST] battement natif #${seq} reçu (${beats} en tout${failed}) — sonde, ping et échéances rattrapés`,
    );
    loggedAt = now;
    errors = 0;
  };
}

/** Gives how many failed; one that does stops no other. */
function callAll(targets: HeartbeatTarget[], now: number): number {
  let failures = 0;
  for (const target of targets) {
    try {
      target(now);
    } catch {
      failures += 1;
    }
  }
  return failures;
}
