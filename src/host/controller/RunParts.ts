// Everything that hangs on a run's engine: put together when the engine is made, taken apart with it.
import { base64ToBytes } from '#/common/base64';
import { Timer } from '#/common/Timer';
import { onCameraGivenBack } from '#/platform/capture/cameraLoan';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { RemoteControl } from '#/platform/input/RemoteControl';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';
import { ScreenPrivacy } from '#/platform/window/ScreenPrivacy';
import { WatermarkOverlay } from '#/platform/window/WatermarkOverlay';
import { startControlStateWatcher } from '../accessibility/controlStateWatcher';
import { CaptureSlot } from '../capture/CaptureSlot';
import { LostScreen } from '../capture/LostScreen';
import { SourceControls } from '../capture/SourceControls';
import { HostChat } from '../chat/HostChat';
import { ConsentDesk } from '../consent/ConsentDesk';
import type { RunContext } from '../engine/RunContext';
import { getAutoAcceptRestriction } from '../ground/hostAccount';
import type { ShareMode } from '../ground/hostState';
import { GesturePlayer } from '../input/GesturePlayer';
import { controllingViewerCount, ImeAutoSwitch } from '../input/ImeAutoSwitch';
import { startScreenSizeWatcher } from '../input/screenSizeWatcher';
import { answerRequests, HostClipboard } from './answerRequests';
import { followViewers } from './followViewers';
import type { HostSettings } from './hostIdentity';

const ADAPTATION_TICK_MS = 2000;

type Given = {
  clientId: string;
  shareMode: ShareMode;
  settings: () => HostSettings;
  /** The user would not show the screen again to those who are in. */
  onScreenRefused: () => void;
};
type Watcher = { heartbeat(now: number): void; stop(): void };

export class RunParts {
  readonly run: RunContext;
  readonly slot: CaptureSlot;
  readonly source: SourceControls;
  readonly consents: ConsentDesk;
  readonly chat: HostChat;
  readonly clipboard: HostClipboard;
  readonly #settings: () => HostSettings;
  readonly #keyboard: ImeAutoSwitch;
  readonly #lostScreen: LostScreen;
  readonly #watchers: Watcher[] = [];
  readonly #undo: (() => void)[] = [];

  constructor(run: RunContext, { clientId, shareMode, settings, onScreenRefused }: Given) {
    const { host, publish } = run;
    const isGuest = settings().guest !== undefined;
    this.run = run;
    this.#settings = settings;

    host.setGuestMode(isGuest);
    host.setAutoAcceptProvider(() => settings().autoAccept);
    host.setAutoAcceptRestrictionProvider(getAutoAcceptRestriction);

    this.slot = new CaptureSlot(run, shareMode, {
      onRenewed: () => void this.source.torch.probe(),
      onRefused: () => (host.viewerCount() > 0 ? onScreenRefused() : host.takeBackConsents()),
      onLiveChange: () => {
        host.reproposeStalledCapture();
        this.followKeyboard();
        this.#lostScreen.follow();
      },
    });
    this.#lostScreen = new LostScreen(run, this.slot);
    this.consents = new ConsentDesk(run, this.slot, clientId);
    this.source = new SourceControls(run, this.slot);
    host.onEnsureStream(({ onReauthorize }) =>
      this.slot.ensure((pending) => {
        onReauthorize(pending);
        this.#lostScreen.follow();
      }),
    );
    host.onCaptureIdle((idle) => {
      void this.slot.pause.setIdle(idle);
      // The user may have put off an earlier call, and now somebody waits.
      if (!idle) this.#lostScreen.withdrawCall();
      this.#lostScreen.follow();
    });
    const sound = ZqrAudio.addPacketListener((text) => host.sendAudioPacket(base64ToBytes(text)));
    const adaptation = new Timer();
    adaptation.repeat(ADAPTATION_TICK_MS, () => void host.runAdaptationTick());
    this.#undo.push(
      () => sound?.remove(),
      () => adaptation.stop(),
      onCameraGivenBack(() => this.slot.onCameraGivenBack()),
    );

    this.#keyboard = new ImeAutoSwitch((imeAutoSwitchFailed) => publish({ imeAutoSwitchFailed }));
    this.chat = new HostChat(run, this.slot);
    this.clipboard = new HostClipboard(run);
    const onChange = () => {
      this.followKeyboard();
      this.#lostScreen.follow();
    };
    followViewers(run, { isGuest, onChange });
    const player = new GesturePlayer(host);
    this.#watchers.push(player);
    answerRequests(run, this.source.torch, player);
    this.#watchPhone();
  }

  heartbeat(now: number): void {
    for (const watcher of this.#watchers) watcher.heartbeat(now);
  }

  followSettings(): void {
    this.run.host.followAutoAccept();
    this.followKeyboard();
    this.#lostScreen.follow();
  }

  followKeyboard(): void {
    const { viewerCount, viewOnlyCount } = this.run.values();
    // Nobody types on a phone whose screen they don't see.
    const isScreenSeen = this.slot.mode === 'screen' && !this.slot.isScreenLost;
    this.#keyboard.follow({
      autoSwitchEnabled: this.#settings().imeAutoSwitch,
      controllingViewers: isScreenSeen ? controllingViewerCount(viewerCount, viewOnlyCount) : 0,
    });
  }

  /** Closes the engine, and gives the phone back as it was found. */
  end(): void {
    this.run.host.disconnect();
    this.slot.release();
    for (const undo of this.#undo) undo();
    for (const watcher of this.#watchers) watcher.stop();
    this.#keyboard.reset();
    void ScreenRecord.setSpeakerphoneOn(false);
    void ScreenPrivacy.setMasked(false);
    void WatermarkOverlay.clear();
  }

  /** The screen's size, whether it can be controlled, and whether the app is in front. */
  #watchPhone(): void {
    const { host } = this.run;
    const control = RemoteControl.isAvailable
      ? startControlStateWatcher({
          probe: RemoteControl.isServiceConnected,
          publish: (available) => host.sendControlState(available),
        })
      : null;
    if (control) this.#watchers.push(control);
    this.#watchers.push(
      startScreenSizeWatcher((width, height) => host.sendScreenInfo(width, height)),
    );

    if (!isAppActive()) host.onAppBackground();
    const stopWatching = onAppActiveChange((active) => {
      if (active) {
        host.onAppForeground();
        void control?.check();
        this.slot.onAppForeground();
      } else {
        host.onAppBackground();
        this.slot.onAppBackground();
      }
      this.#lostScreen.follow();
    });
    this.#undo.push(stopWatching);
  }
}
