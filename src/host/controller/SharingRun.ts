// One sharing run, from the first question to the user until nothing of it is left. Its start is four
// stretches, before each of which it may find that it has been overtaken.
import { getApiToken } from '#/api/apiClient';
import { failureText } from '#/api/failureText';
import { translate } from '#/i18n/i18n';
import { keepScreenOn } from '#/platform/capture/keepScreenOn';
import { isAppActive } from '#/platform/device/appState';
import { apiLevel } from '#/platform/device/deviceFacts';
import { askNotificationPermission } from '#/platform/notifications/notifications';
import { getStationSnapshot, isClientStationMode } from '#/station/stationStore';
import {
  isCameraPermissionDenied,
  isScreenCaptureDenied,
  safeErrorMessage,
} from '../capture/captureFailures';
import { askForHostAudio } from '../capture/hostAudio';
import { MultiViewerMobileHost } from '../engine/MultiViewerMobileHost';
import { HostStartAbandoned } from '../engine/RunContext';
import { sessionEventNotifier } from '../events/SessionEventNotifier';
import {
  bindHostAccount,
  type HostAccountBinding,
  hostAccountDecision,
} from '../ground/hostAccount';
import type { ShareMode } from '../ground/hostState';
import { type HostValues, NOBODY_IN } from '../ground/hostState';
import { type HostSignalingState, statutAffiche } from '../ground/hostStatus';
import { HAS_NATIVE_HEARTBEAT, startHostHeartbeat } from '../link/heartbeat';
import { type HostSettings, hostIdentity } from './hostIdentity';
import { RunParts } from './RunParts';

const FIRST_LEVEL_ASKING_FOR_NOTIFICATIONS = 33;
/** A farewell to the viewers that takes longer than this is given up. */
const STOP_LIMIT_MS = 2000;
/** Whoever has lost the line to a guest's phone may be back by then. */
const GUEST_LEFT_ALONE_MS = 60_000;

type RunOrder = {
  startedWith: HostSettings;
  deviceName: string | undefined;
  shareMode: ShareMode;
  settings: () => HostSettings;
  values: () => HostValues;
  publish: (changes: Partial<HostValues>) => void;
  /** The same for what viewers cause, who may do so thousands of times a second. */
  publishSoon: (changes: Partial<HostValues>) => void;
  onEnded: () => void;
};

/** The signalling server couldn't be reached; the message is for the user. */
class NoLine extends Error {}

export class SharingRun {
  readonly #order: RunOrder;
  readonly #binding: HostAccountBinding;
  readonly #life = new AbortController();
  readonly #stopHeartbeat: () => void;
  readonly #ended: Promise<void>;
  #tellEnded = () => {};
  #phase: 'starting' | 'running' | 'stopping' | 'ending' | 'ended' = 'starting';
  #stopBeganAt = 0;
  /** What the screens are told besides, once the run has ended. */
  #outcome: Partial<HostValues> = {};
  #parts: RunParts | null = null;
  #signaling: HostSignalingState = 'reconnecting';
  #hasViewer = false;
  /** Null while somebody is in or on the way in. */
  #aloneSince: number | null = null;

  constructor(order: RunOrder) {
    this.#order = order;
    const { guest, stationMode, accessToken } = order.startedWith;
    this.#binding = bindHostAccount({ guest: guest !== undefined, stationMode, accessToken });
    this.#ended = new Promise((resolve) => {
      this.#tellEnded = resolve;
    });
    sessionEventNotifier.beginSession();
    this.#stopHeartbeat = startHostHeartbeat([
      (now) => this.#parts?.heartbeat(now),
      (now) => this.#parts?.run.host.heartbeat(now),
      (now) => this.#check(now),
    ]);
  }

  get hasHost(): boolean {
    return this.#parts !== null;
  }

  /** For the user's commands: there while the run has a host and doesn't stop. */
  get parts(): RunParts | null {
    return this.#life.signal.aborted ? null : this.#parts;
  }

  /** Never fails: how it went is published. */
  async start(): Promise<void> {
    const { startedWith, deviceName } = this.#order;
    const identity = hostIdentity(startedWith, deviceName);
    try {
      this.#checkpoint();
      await this.#askPermissions();

      this.#checkpoint();
      const [clientId, iceServers] = await Promise.all([
        identity.clientId(),
        identity.iceServers(),
      ]);

      this.#checkpoint();
      this.#publish({ clientId });
      const parts = this.#assemble(new MultiViewerMobileHost(clientId, iceServers), clientId);
      parts.run.host.onHostIdRefusedChange((hostIdRefused) => {
        this.#publish({ hostIdRefused });
        // Whoever set the ID free took the phone off the other account's list.
        if (!hostIdRefused && this.parts) identity.enlist(parts.run, clientId);
      });
      const connected = identity.connect(parts.run.host).catch((error) => {
        throw new NoLine(failureText(error));
      });
      await Promise.all([parts.slot.acquireFreshCapture(), connected]);

      this.#checkpoint();
      void keepScreenOn('host', true);
      parts.source.announce();
      identity.settle(parts.run, clientId, iceServers);
      this.#phase = 'running';
      this.#publishStatus();
    } catch (failure) {
      this.#giveUp(failure);
    }
  }

  /** Tells the viewers, then ends. Picture, sound and control end at once. */
  stop(): Promise<void> {
    if (this.#life.signal.aborted) return this.#ended;
    const parts = this.#parts;
    if (!parts) {
      this.end();
      return this.#ended;
    }
    this.#phase = 'stopping';
    this.#stopBeganAt = Date.now();
    this.#cutOff();
    parts.run.host
      .stopSharing()
      .catch((error) => console.warn('[HOST] annonce de fin de partage impossible:', error))
      .finally(() => this.end());
    // In the background nothing but the native heartbeat would ever end that wait.
    if (!isAppActive() && !HAS_NATIVE_HEARTBEAT) this.end();
    return this.#ended;
  }

  /** Ends without a word to the viewers. */
  end(outcome = this.#outcome): void {
    if (this.#phase === 'ending' || this.#phase === 'ended') return;
    this.#phase = 'ending';
    this.#cutOff();
    this.#parts?.end();
    this.#stopHeartbeat();
    void keepScreenOn('host', false);
    void sessionEventNotifier.clear();
    this.#phase = 'ended';
    this.#order.onEnded();
    this.#order.publish({ ...NOBODY_IN, ...outcome });
    this.#tellEnded();
  }

  followSettings(): void {
    this.#stopUnlessOwned(this.#order.settings());
    this.parts?.followSettings();
  }

  switchShareMode(mode: ShareMode): void {
    const parts = this.#phase === 'running' ? this.#parts : null;
    // Before the camera is shown its user is asked, and no stray tap says yes to that.
    if (mode === 'screen' && parts?.consents.holdsTaps()) {
      console.log('[HOST] bascule de source écartée (appui destiné à la demande de connexion)');
    } else {
      void parts?.source.switchShareMode(mode);
    }
  }

  #checkpoint(): void {
    if (this.#isOvertaken()) throw new HostStartAbandoned();
  }

  #isOvertaken(): boolean {
    return this.#life.signal.aborted || hostAccountDecision(this.#binding, signedIn()) === 'stop';
  }

  /** The run goes on whatever the user answers. */
  async #askPermissions(): Promise<void> {
    if ((apiLevel ?? 0) >= FIRST_LEVEL_ASKING_FOR_NOTIFICATIONS) {
      await askNotificationPermission().catch(() => undefined);
    }
    if (this.#order.shareMode === 'screen' && !this.#isOvertaken()) await askForHostAudio();
  }

  #assemble(host: MultiViewerMobileHost, clientId: string): RunParts {
    const { values, settings, shareMode } = this.#order;
    host.onSignalingStateChange((state) => {
      this.#signaling = state;
      this.#follow();
    });
    host.onStateChange(({ status }) => {
      this.#hasViewer = status === 'connected';
      this.#follow();
    });
    host.onSignOfLife((now) => this.#check(now));
    const run = { host, life: this.#life.signal, values, publish: this.#publishSoon };
    const onScreenRefused = () => {
      this.#outcome = { captureDeclined: true };
      void this.stop();
    };
    this.#parts = new RunParts(run, { clientId, shareMode, settings, onScreenRefused });
    return this.#parts;
  }

  #giveUp(failure: unknown): void {
    if (this.#isOvertaken()) {
      console.log('[HOST] partage arrêté pendant son démarrage');
      void this.stop();
      return;
    }
    console.warn('[HOST] start failed:', failure);
    if (isCameraPermissionDenied(failure)) {
      this.end({ status: 'error', error: translate('camera.permissionDenied') });
    } else if (isScreenCaptureDenied(failure)) {
      this.end({ captureDeclined: true });
    } else if (this.#binding.kind === 'station' && getStationSnapshot().server === 'denied') {
      // Its screen says so, and shows the way out.
      this.end();
    } else {
      const hasNoLine = failure instanceof NoLine;
      const isTurnedAway = this.#signaling === 'offline';
      this.end({ status: 'error', error: safeErrorMessage(failure), hasNoLine, isTurnedAway });
    }
  }

  #cutOff(): void {
    this.#life.abort();
    sessionEventNotifier.endSession();
    this.#parts?.slot.halt();
  }

  /** What timers and screens may miss in the background. */
  #check(now: number): void {
    if (this.#phase !== 'stopping') {
      this.#stopUnlessOwned(signedIn());
      this.#endIfForgotten();
    } else if (now - this.#stopBeganAt >= STOP_LIMIT_MS) {
      console.warn('[HOST] annonce de fin de partage bloquée — démontage sans elle');
      this.end();
    }
  }

  #stopUnlessOwned(session: ReturnType<typeof signedIn>): void {
    if (this.#life.signal.aborted || hostAccountDecision(this.#binding, session) === 'keep') return;
    console.log('[HOST] la session du compte qui partage a pris fin — arrêt du partage');
    void this.stop();
  }

  /** A guest's session that has run out leads nobody here any more. Shared on, the phone would stay lit and
   * unlocked until its user thinks of Stop. */
  #endIfForgotten(): void {
    const { guest } = this.#order.startedWith;
    if (!guest || this.#phase !== 'running') return;
    if (this.#parts?.run.host.hasCompany()) {
      this.#aloneSince = null;
      return;
    }
    const now = guest.clock();
    this.#aloneSince ??= now;
    const isLeftAlone = now - this.#aloneSince >= GUEST_LEFT_ALONE_MS;
    const isTurnedAway = this.#signaling === 'offline' || (now >= guest.endsAt && isLeftAlone);
    if (isTurnedAway) this.end({ isTurnedAway });
  }

  /** The line or the viewers have changed. Whoever tells of it still has to finish. */
  #follow(): void {
    this.#publishStatus();
    void Promise.resolve().then(() => this.#check(Date.now()));
  }

  #publishStatus(): void {
    const phase = this.#phase;
    if (phase !== 'starting' && phase !== 'running') return;
    const isShown = phase === 'running' || this.#hasViewer;
    this.#publish({
      status: isShown ? statutAffiche(this.#hasViewer, this.#signaling) : 'starting',
      isTurnedAway: this.#signaling === 'offline',
    });
  }

  readonly #publish = (changes: Partial<HostValues>): void => {
    if (this.#phase !== 'ended') this.#order.publish(changes);
  };

  readonly #publishSoon = (changes: Partial<HostValues>): void => {
    if (this.#phase !== 'ended') this.#order.publishSoon(changes);
  };
}

function signedIn() {
  return { accessToken: getApiToken(), stationMode: isClientStationMode() };
}
