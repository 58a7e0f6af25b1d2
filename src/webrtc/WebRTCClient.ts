// The viewer's connection to one remote device, as screens and tools use it: listen to it,
// `connect` to the signalling server, `requestConnection`, and `disconnect` at the end, for good.
import { FALLBACK_ICE_SERVERS, hasRelay } from '#/api/iceServers';
import type { FileTransferChannel } from '#/files/engine/FileTransferChannel';
import type { FileTransferProgress } from '#/files/engine/progress';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { captureMicrophone, createPeerConnection } from '#/platform/webrtc/webrtc';
import { CallbackSlots } from './CallbackSlots';
import type { AnnotationMessage } from './channels/annotations';
import type {
  HidInput,
  HostPlatform,
  InstallSource,
  ManualQuality,
  PermLevel,
  ViewerMessage,
} from './channels/hidMessages';
import type { ServiceAction } from './channels/processesAndServices';
import {
  InstallRequester,
  InventoryRequester,
  type RemoteCommandResult,
  ScriptRequester,
  TelemetryRequester,
} from './channels/toolRequesters';
import { TurnRefresh } from './peer/TurnRefresh';
import { RemoteSession, type SessionEnv, type TokenKind } from './RemoteSession';
import { safetyCodeFromSdps } from './safetyCode';
import type { TokenSource } from './signalling/Signalling';
import { openSignallingSocket } from './signalling/socket';

const defaultSessionEnv: SessionEnv = {
  openSocket: openSignallingSocket,
  createPeerConnection,
  captureMicrophone,
};

export class WebRTCClient extends CallbackSlots {
  readonly #session: RemoteSession;
  readonly #turn: TurnRefresh | null;
  readonly #telemetryRequester: TelemetryRequester;
  readonly #scriptRequester: ScriptRequester;
  readonly #installRequester: InstallRequester;
  readonly #inventoryRequester: InventoryRequester;

  /** With an `apiUrl`, the relay's credentials are renewed while the client lives. */
  constructor(
    localClientId: string,
    iceServers: IceServer[] = FALLBACK_ICE_SERVERS,
    apiUrl?: string,
    env: SessionEnv = defaultSessionEnv,
  ) {
    super();
    const send = (text: string) => this.carries() && (this.#channels?.sendText(text) ?? false);
    this.#telemetryRequester = new TelemetryRequester(send);
    this.#scriptRequester = new ScriptRequester(send);
    this.#installRequester = new InstallRequester(send);
    this.#inventoryRequester = new InventoryRequester(send);
    const tools = [
      this.#telemetryRequester,
      this.#scriptRequester,
      this.#installRequester,
      this.#inventoryRequester,
    ];
    this.#session = new RemoteSession(localClientId, iceServers, this, tools, env);
    const useServers = (servers: IceServer[]) => this.#session.peer.useServers(servers);
    this.#turn = apiUrl ? new TurnRefresh(hasRelay(iceServers), useServers) : null;
  }

  // The session.

  /** The token is asked for at every attempt, so that a later one carries a newer token. */
  async connect(signallingUrl: string, token: TokenSource): Promise<void> {
    await this.#session.connect(signallingUrl, token);
    this.#turn?.start();
  }

  async requestConnection(
    remoteClientId: string,
    token: string | null = null,
    tokenKind: TokenKind = 'unattended',
    toolsOnly = false,
    av1 = false,
  ): Promise<void> {
    await this.#session.request({ remoteClientId, token, tokenKind, toolsOnly, av1 });
  }

  async retryConnection(): Promise<void> {
    await this.#session.retry();
  }

  disconnect(): void {
    this.#turn?.stop();
    this.#session.end();
  }

  /** The app went to the background: nothing is tried until it comes back. */
  suspend(): void {
    this.#session.suspend();
  }

  resume(): void {
    this.#session.resume();
  }

  /** Whether the line carries right now. While it doesn't, an open channel keeps what it is given and
   * delivers it once the line is back. The status may lag behind, or blink with the signalling line. */
  carries(): boolean {
    return this.#session.carries();
  }

  async getSafetyCode(): Promise<string | null> {
    const { link } = this.#session.peer;
    return safetyCodeFromSdps(link?.localSdp, link?.remoteSdp);
  }

  getHostPlatform(): HostPlatform | undefined {
    return this.#channels?.hostPlatform;
  }

  /** How many frames the screen showed in the last second. */
  reportFps(fps: number): void {
    this.#session.peer.quality.reportFps(fps);
  }

  // The microphone. It sends nothing unless the app can mute it for certain.

  setMicMuter(mute: (muted: boolean) => void): void {
    this.#session.peer.micMuter = mute;
  }

  /** Holds from the next connection on. */
  setAllowAudioSend(allowed: boolean): void {
    this.#session.peer.allowAudioSend = allowed;
  }

  /** Gives whether the microphone is now as asked. */
  setMicEnabled(on: boolean): Promise<boolean> {
    return this.#session.peer.microphone.setEnabled(on);
  }

  // The control channel. Every sender gives whether the message left. What tells how things stand may
  // wait for the line; what acts on the remote device leaves at once or not at all.

  /** A message that doesn't leave although it is open is too long for the host. */
  get isHidOpen(): boolean {
    return this.#channels?.isOpen ?? false;
  }

  sendHid(input: HidInput): boolean {
    return this.#send({ type: 'hid', ...input });
  }

  sendClipboard(text: string): boolean {
    return this.#act({ type: 'clipboard', text });
  }

  sendWatermark(identity: string | null = null): boolean {
    return this.#send({ type: 'watermark', identity, required: Boolean(identity) });
  }

  requestDisplays(): boolean {
    return this.#send({ type: 'list_displays' });
  }

  selectDisplay(displayId: number): boolean {
    return this.#send({ type: 'select_display', displayId });
  }

  sendBlackScreen(on: boolean): boolean {
    return this.#act({ type: 'black_screen', on });
  }

  sendTorch(on: boolean): boolean {
    return this.#act({ type: 'torch', on });
  }

  sendViewOnly(on: boolean): boolean {
    return this.#send({ type: 'view_only', on });
  }

  sendPermLevel(level: PermLevel): boolean {
    return this.#send({ type: 'perm_level', level });
  }

  sendUnlockCredential(password: string, username = ''): boolean {
    return this.#act({ type: 'unlock-credential', username, password });
  }

  sendLiveStats(on: boolean): boolean {
    return this.#send({ type: 'live_stats', on });
  }

  sendQualityHudSubscribe(on: boolean): boolean {
    return this.#send({ type: 'quality_hud', on });
  }

  sendQualityManual(level: ManualQuality): boolean {
    return this.#send({ type: 'quality_manual', level });
  }

  sendMicState(on: boolean): boolean {
    return this.#send({ type: 'mic_state', on });
  }

  sendReboot(safeMode: boolean): boolean {
    const isSent = this.#act({ type: 'reboot', safeMode });
    if (isSent) this.#session.awaitRestart();
    return isSent;
  }

  sendChat(text: string): boolean {
    return this.#act({ type: 'chat', text });
  }

  sendAnnotation(message: AnnotationMessage): void {
    this.#channels?.annotations.send(message);
  }

  // Work that the host does on request.

  requestTelemetry(limitMs?: number): Promise<string> {
    return this.#telemetryRequester.request(limitMs);
  }

  runApprovedScript(shell: string, script: string, limitMs: number): Promise<RemoteCommandResult> {
    return this.#scriptRequester.request(shell, script, limitMs);
  }

  /** `packageId` is the installer's path on the host, `sha256` carries a silent installer's arguments. */
  installApp(
    source: InstallSource,
    packageId: string,
    sha256?: string,
    limitMs?: number,
  ): Promise<RemoteCommandResult> {
    return this.#installRequester.request(source, packageId, sha256, limitMs);
  }

  requestInventory(limitMs?: number): Promise<string> {
    return this.#inventoryRequester.request(limitMs);
  }

  // Files. A transfer that a reconnection cuts goes on by itself.

  /** Each connection has an engine of its own: ask anew for every action. */
  getFileTransfer(): FileTransferChannel | null {
    return this.#session.files.engine;
  }

  /** Gives the way to stop listening. */
  onFileTransferProgress(listener: (line: FileTransferProgress) => void): () => void {
    return this.#session.files.progress.add(listener);
  }

  /** Called whenever a file channel has opened. Gives the way to stop listening. */
  onFileTransferReady(listener: () => void): () => void {
    return this.#session.files.ready.add(listener);
  }

  /** Gives whether a transfer was waiting to go on. */
  cancelResume(): boolean {
    return this.#session.files.cancelResume();
  }

  setLocalFilesRestricted(isRestricted: boolean): void {
    this.#session.files.localFilesRestricted = isRestricted;
  }

  // The terminal. A reconnection ends the shell; open it again then.

  openTerminal(cols: number, rows: number): void {
    this.#channels?.terminalViewer.open(cols, rows);
  }

  writeTerminal(base64: string): void {
    this.#channels?.terminalViewer.write(base64);
  }

  resizeTerminal(cols: number, rows: number): void {
    this.#channels?.terminalViewer.resize(cols, rows);
  }

  closeTerminal(): void {
    this.#channels?.terminalViewer.close();
  }

  // Processes and services.

  requestProcs(): void {
    this.#channels?.procMgrViewer.requestProcs();
  }

  requestSvcs(): void {
    this.#channels?.procMgrViewer.requestSvcs();
  }

  killProcess(pid: number, viewerId: string): void {
    this.#channels?.procMgrViewer.kill(pid, viewerId);
  }

  svcAction(name: string, action: ServiceAction, viewerId: string): boolean {
    return this.#channels?.procMgrViewer.svcAction(name, action, viewerId) ?? false;
  }

  /** False when nothing was sent: then no answer will come. */
  serviceStartup(name: string, startup: string): boolean {
    return this.#channels?.procMgrViewer.svcStartup(name, startup) ?? false;
  }

  get #channels() {
    return this.#session.peer.channels;
  }

  #act(message: ViewerMessage): boolean {
    return this.carries() && this.#send(message);
  }

  #send(message: ViewerMessage): boolean {
    return this.#channels?.send(message) ?? false;
  }
}
