// What the phone does when a viewer asks. From the moment of Stop it does nothing for anybody.
import { getStringAsync } from 'expo-clipboard';
import { DEVICE_CTX } from '#/build/deviceClass';
import { Timer } from '#/common/Timer';
import { translate } from '#/i18n/i18n';
import { copyText } from '#/platform/input/clipboard';
import { ScreenPrivacy } from '#/platform/window/ScreenPrivacy';
import { WatermarkOverlay } from '#/platform/window/WatermarkOverlay';
import { showDialog } from '#/ui/dialogs/dialogs';
import type { BlackScreenError } from '#/webrtc/channels/hidMessages';
import type { Torch } from '../capture/Torch';
import type { RunContext } from '../engine/RunContext';
import { nameInALine } from '../ground/bannerText';
import type { GesturePlayer } from '../input/GesturePlayer';
import { TelemetryDesk } from '../report/TelemetryDesk';

const NO_SCRIPTS = 'Exécution de script non supportée sur un hôte Android.';
const CLIPBOARD_NEWS_SHOWS_MS = 2000;
/** It is drawn over everything on the screen, Stop included. */
const IDENTITY_LENGTH = 80;

// A new run is no way round the spacing of reports.
const telemetry = new TelemetryDesk();

export function answerRequests(
  { host, life }: RunContext,
  torch: Torch,
  player: GesturePlayer,
): void {
  const whileSharing =
    <Values extends unknown[]>(act: (...values: Values) => unknown) =>
    (...values: Values): void => {
      if (!life.aborted) act(...values);
    };

  host.onGesture((gesture, viewerId) => player.play(gesture, viewerId));
  host.onAndroidAction((action, viewerId) => {
    player.play({ type: 'androidAction', action }, viewerId);
  });
  host.onTorch(whileSharing((on) => torch.set(on)));
  host.onWatermarkChanged(
    whileSharing((identity) => {
      WatermarkOverlay.setIdentity(identity && nameInALine(identity, IDENTITY_LENGTH));
    }),
  );
  host.onBlackScreen(
    whileSharing(async (asked) => {
      const { on, error } = await maskScreen(asked);
      host.sendBlackScreen(on, error);
    }),
  );
  host.onCollectTelemetry(
    whileSharing((viewerId, requestId) =>
      telemetry.serve((report, error) =>
        host.sendTelemetryResult(viewerId, requestId, report, error),
      ),
    ),
  );
  host.onRunScript((viewerId, requestId) => {
    host.sendRunScriptResult(viewerId, requestId, -1, '', '', NO_SCRIPTS);
  });
}

/** What a phone host reports when it could not mask its screen. */
function mobileHostBlackScreenError(privacyModuleAvailable: boolean): BlackScreenError {
  return privacyModuleAvailable ? 'denied' : 'unsupported';
}

/** A screen is said to be masked only when it is. */
export async function maskScreen(on: boolean): Promise<{ on: boolean; error?: BlackScreenError }> {
  const applied = await ScreenPrivacy.setMasked(on);
  if (applied || !on) return { on };
  return { on: false, error: mobileHostBlackScreenError(ScreenPrivacy.isAvailable) };
}

/** The phone's clipboard: viewers write to it, and only the phone's user sends it to them. */
export class HostClipboard {
  readonly #run: RunContext;
  readonly #received = new Timer();
  readonly #sent = new Timer();

  constructor(run: RunContext) {
    this.#run = run;
    run.host.onClipboardMessage((text) => void this.#receive(text));
    run.life.addEventListener('abort', () => {
      this.#received.stop();
      this.#sent.stop();
    });
  }

  async send(): Promise<void> {
    const { host, life, publish } = this.#run;
    const text = await getStringAsync().catch((error) => {
      console.warn('[Clipboard] lecture échouée:', error);
      return null;
    });
    if (life.aborted) return;
    const outcome = text ? host.sendClipboard(text) : text === null ? 'readFailed' : 'empty';
    if (outcome === 'taken') {
      publish({ clipboardSent: true });
      this.#sent.start(CLIPBOARD_NEWS_SHOWS_MS, () => publish({ clipboardSent: false }));
    } else if (outcome !== 'toNobody') {
      const title = translate('host.clipboard.sendBtn');
      const message = translate(`session.clipboard.${outcome}`, { context: DEVICE_CTX });
      showDialog({ title, message, until: life });
    }
  }

  async #receive(text: string): Promise<void> {
    const { life, publish } = this.#run;
    if (life.aborted) return;
    if (!(await copyText(text))) return console.warn('[Clipboard] écriture échouée');
    if (life.aborted) return;
    publish({ clipboardReceived: true });
    this.#received.start(CLIPBOARD_NEWS_SHOWS_MS, () => publish({ clipboardReceived: false }));
  }
}
