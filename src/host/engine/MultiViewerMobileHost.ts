// The phone as a host, for one sharing run, as its owner uses it: set the callbacks and providers,
// `connect` to the signalling server, and `stopSharing` or `disconnect` at the end, for good.
import { FALLBACK_ICE_SERVERS } from '#/api/iceServers';
import { asObject, asText } from '#/common/json';
import { Timer } from '#/common/Timer';
import { onNetworkFound } from '#/platform/device/deviceState';
import type { ScreenSize } from '#/platform/input/RemoteControl';
import type { IceServer, PeerConfiguration } from '#/platform/webrtc/peerTypes';
import {
  type AnsweringConnection,
  createPeerConnection,
  ICE_CANDIDATE_POOL_SIZE,
  type MediaStream,
} from '#/platform/webrtc/webrtc';
import type { BlackScreenError, VideoSource } from '#/webrtc/channels/hidMessages';
import type { TokenSource } from '#/webrtc/signalling/Signalling';
import { readCandidate } from '#/webrtc/signalling/signals';
import { Admission, type CaptureProvider } from '../admission/Admission';
import { HostSlots } from '../ground/HostSlots';
import { type AutoAcceptRestriction, renewHostToken } from '../ground/hostAccount';
import { HostLink, type LinkEnv } from '../link/HostLink';
import { HAS_NATIVE_HEARTBEAT } from '../link/heartbeat';
import { openHostSocket } from '../link/hostSocket';
import { readConnectionRequest } from '../viewers/ConnectionRequest';
import type { PhoneMessage } from '../viewers/peerMessages';
import { Viewers } from '../viewers/Viewers';

/** The farewell gets this long to leave: an empty queue doesn't mean that it has arrived. */
const SHARING_STOPPED_LEAST_MS = 100;
const SHARING_STOPPED_FLUSH_MS = 300;
const FLUSH_POLL_MS = 20;

type HostEnv = LinkEnv & {
  createPeerConnection(configuration: PeerConfiguration): AnsweringConnection;
};

const defaultHostEnv: HostEnv = {
  openSocket: openHostSocket,
  renewToken: renewHostToken,
  onNetworkFound,
  createPeerConnection,
};

export class MultiViewerMobileHost extends HostSlots {
  readonly #link: HostLink;
  readonly #admission: Admission;
  readonly #viewers: Viewers;
  #iceServers: IceServer[];
  readonly #flushPoll = new Timer();
  #stop: { since: number; done: Promise<void>; finish(): void } | null = null;
  #isDisconnected = false;

  constructor(
    localClientId: string,
    iceServers: IceServer[] = FALLBACK_ICE_SERVERS,
    env: HostEnv = defaultHostEnv,
  ) {
    super();
    this.#iceServers = iceServers;
    this.#link = new HostLink(
      localClientId,
      this,
      {
        hasViewers: () => this.viewerCount() > 0,
        onRequest: (payload) => {
          const request = readConnectionRequest(payload);
          if (request) this.#admission.handleRequest(request);
        },
        onCandidate: (payload) => {
          const { fromId, candidate } = asObject(payload) ?? {};
          const read = readCandidate(candidate);
          if (read) this.#admission.handleCandidate(asText(fromId), read);
        },
        onTerminated: () => {
          this.#admission.turnAllAway();
          this.#viewers.endAll();
        },
        onSignOfLife: () => {
          this.heartbeat();
          this.onSignOfLife.tell(Date.now());
        },
        isWithoutClock: () => this.#viewers.appBackgrounded && !HAS_NATIVE_HEARTBEAT,
      },
      env,
    );
    this.#viewers = new Viewers(this, {
      emit: this.#link.emit,
      connect: () =>
        env.createPeerConnection({
          iceServers: this.#iceServers,
          iceCandidatePoolSize: ICE_CANDIDATE_POOL_SIZE,
        }),
    });
    this.#admission = new Admission(localClientId, this, this.#viewers, this.#link.emit);
  }

  // The run.

  /** Settles with the first attempt. A `staticToken` is one that can't be renewed. */
  async connect(address: string, token: TokenSource, { staticToken = false } = {}): Promise<void> {
    if (this.#isDisconnected || this.#stop) throw new Error('This host has been stopped.');
    await this.#link.connect(address, token, staticToken);
  }

  /** Does whatever frozen timers have missed; to be called about once a second. */
  heartbeat(now = Date.now()): void {
    this.#finishStopIfDue(now);
    this.#admission.expire(now);
    this.#link.heartbeat(now);
    if (!this.#isDisconnected) this.onHeartbeat.tell(now);
  }

  runAdaptationTick(): Promise<void> {
    return this.#viewers.quality.runAdaptationTick(this.#viewers.peers());
  }

  onAppBackground(): void {
    this.#viewers.followApp(true);
    this.#link.recoverWithoutClock();
  }

  onAppForeground(): void {
    this.#viewers.followApp(false);
    this.#link.verifierInscription('retour au premier plan');
  }

  /** From this call on nobody sees, does or enters anything. The connections stay a moment longer,
   * for the word that tells the viewers why. */
  stopSharing(): Promise<void> {
    if (this.#stop) return this.#stop.done;
    let finish = () => {};
    const done = new Promise<void>((resolve) => {
      finish = resolve;
    });
    this.#stop = { since: Date.now(), done, finish };
    this.#admission.shut();
    for (const peer of this.#viewers.peers()) peer.dismiss();
    if (this.#viewers.peers().length === 0) this.disconnect();
    else this.#flushPoll.repeat(FLUSH_POLL_MS, () => this.#finishStopIfDue(Date.now()));
    return done;
  }

  disconnect(): void {
    this.#flushPoll.stop();
    this.#stop?.finish();
    if (this.#isDisconnected) return;
    this.#isDisconnected = true;
    this.#viewers.shared.switchOff();
    this.#admission.shut();
    // Before the line closes, so that the server hears that nobody controls this phone any more.
    this.#viewers.endAll();
    this.#viewers.localVideoStream = null;
    this.#link.close();
  }

  #finishStopIfDue(now: number): void {
    if (!this.#stop) return;
    const waited = Math.abs(now - this.#stop.since);
    const hasLeft = this.#viewers.peers().every((peer) => peer.hidBufferedAmount === 0);
    if (waited >= (hasLeft ? SHARING_STOPPED_LEAST_MS : SHARING_STOPPED_FLUSH_MS))
      this.disconnect();
  }

  // The way in.

  /** In guest mode, whoever the server calls a guest is let in, and nobody else. */
  setGuestMode(on: boolean): void {
    this.#admission.guestMode = on;
  }

  /** How long the phone's user has for an answer to somebody who asks. */
  setConsentTimeout(milliseconds: number): void {
    this.#admission.consentTimeoutMs = milliseconds;
  }

  setAutoAcceptProvider(provider: () => boolean): void {
    this.#admission.autoAcceptProvider = provider;
  }

  /** The provider's answer may have changed. */
  followAutoAccept(): void {
    this.#admission.followAutoAccept();
  }

  /** Somebody may come in at any moment, with nobody at the phone. */
  admitsUnasked(): boolean {
    return this.#admission.admitsUnasked;
  }

  setAutoAcceptRestrictionProvider(provider: () => AutoAcceptRestriction): void {
    this.#admission.autoAcceptRestrictionProvider = provider;
  }

  onEnsureStream(provider: CaptureProvider): void {
    this.#admission.ensureStream = provider;
  }

  /** Android is being asked for the capture again, or there is one. */
  reproposeStalledCapture(): void {
    this.#admission.reproposeStalledCapture();
  }

  /** For the peers that are made from now on. */
  setIceServers(iceServers: IceServer[]): void {
    this.#iceServers = iceServers;
  }

  /** False when no consent waits for this viewer; otherwise settles once its admission has ended. */
  acceptConsent(viewerId: string): Promise<boolean> {
    return this.#admission.acceptConsent(viewerId);
  }

  declineConsent(viewerId: string, reason: 'declined' | 'timeout' = 'declined'): boolean {
    return this.#admission.declineConsent(viewerId, reason);
  }

  /** The user has refused to show the screen again. */
  takeBackConsents(): void {
    this.#admission.takeBackConsents();
  }

  // Who is in.

  viewerCount(): number {
    return this.#viewers.shown().length;
  }

  /** Somebody is in, or was let in and waits for the picture. */
  hasCompany(): boolean {
    return !this.#viewers.isIdle;
  }

  viewerLabel(viewerId: string): string | undefined {
    const visitor = this.#viewers.all().find(({ peer }) => peer?.viewerId === viewerId);
    return visitor?.request.requesterEmail;
  }

  viewOnlyViewers(): string[] {
    const watching = this.#viewers.shown().filter(({ posture }) => posture.viewOnly);
    return watching.map(({ request }) => request.viewerId);
  }

  /** Whether the phone does now what this viewer's fingers and keys ask for. */
  obeysInput(viewerId: string): boolean {
    return this.#viewers.peerOf(viewerId)?.obeysInput() ?? false;
  }

  /** Those who control the phone, but without files and clipboard. */
  noFilesClipboardViewers(): string[] {
    return this.#viewers
      .shown()
      .filter(({ posture }) => !posture.viewOnly && posture.permLevel === 'no_files_clipboard')
      .map(({ request }) => request.viewerId);
  }

  // The capture.

  /** For the viewers who come from now on. */
  setLocalVideoStream(stream: MediaStream | null): void {
    this.#viewers.localVideoStream = stream;
  }

  /** For those who are there too. */
  async refreshVideoTrack(stream: MediaStream): Promise<void> {
    this.setLocalVideoStream(stream);
    for (const peer of this.#viewers.peers()) await peer.refreshVideoTrack();
  }

  /** Tells those who are in that the user must allow the capture again, or has done so. */
  sendCaptureReauth(pending: boolean): void {
    for (const { viewerId } of this.#viewers.peers()) {
      this.#link.emit('capture:reauth', { viewerId, pending });
    }
    this.#viewers.followCapture();
    // Its user needs to see the phone now, and no viewer could lift the mask.
    if (pending) this.#viewers.shared.switchOff();
  }

  sendAudioPacket(packet: Uint8Array): void {
    const { buffer } = packet.slice();
    for (const peer of this.#viewers.peers()) peer.sendAudioPacket(buffer);
  }

  // What every viewer is told, also one who comes later.

  /** Gives whether any viewer took it. */
  sendScreenInfo(width: number, height: number): boolean {
    return this.#viewers.shared.announce({ type: 'screen_info', width, height });
  }

  screenSize(): ScreenSize | null {
    return this.#viewers.shared.screenSize();
  }

  sendBlackScreen(on: boolean, error?: BlackScreenError): void {
    this.#viewers.shared.announce({ type: 'black_screen', on, error });
    // While it was being applied, the viewer who asked for it may have left, or lost the picture.
    const isWatched = this.viewerCount() > 0 && this.#viewers.isCaptureLive();
    if (on && !isWatched) this.#viewers.shared.switchOff();
  }

  sendVideoSource(source: VideoSource): void {
    this.#viewers.shared.announce({ type: 'video_source', source });
  }

  sendTorchState(on: boolean, available: boolean): void {
    this.#viewers.shared.announce({ type: 'torch_state', on, available });
  }

  sendControlState(available: boolean): void {
    this.#viewers.shared.announce({ type: 'control_state', available });
  }

  /** As it was last announced. */
  isControllable(): boolean {
    return this.#viewers.shared.isControllable();
  }

  // What those who are there are told.

  /** Gives whether any viewer took it. */
  sendChat(text: string): boolean {
    return this.#viewers.shared.broadcast({ type: 'chat', text });
  }

  /** Not to a viewer whose posture keeps it from the clipboard. */
  sendClipboard(text: string): 'taken' | 'tooLong' | 'toNobody' {
    const answers = this.#viewers.peers().map((peer) => peer.sendClipboard(text));
    if (answers.includes(false)) return 'tooLong';
    return answers.includes(true) ? 'taken' : 'toNobody';
  }

  sendTelemetryResult(
    viewerId: string,
    requestId: string,
    telemetry: string,
    error?: string,
  ): boolean {
    return this.#answer(viewerId, { type: 'telemetry_result', requestId, telemetry, error });
  }

  sendRunScriptResult(
    viewerId: string,
    requestId: string,
    exit: number,
    stdout: string,
    stderr: string,
    error?: string,
  ): boolean {
    const result = { requestId, exit, stdout, stderr, error };
    return this.#answer(viewerId, { type: 'run_script_result', ...result });
  }

  #answer(viewerId: string, message: PhoneMessage): boolean {
    return this.#viewers.peerOf(viewerId)?.send(message) ?? false;
  }
}
