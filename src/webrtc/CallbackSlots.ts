// What a session tells whoever watches it. A slot is the function that sets its one callback, the
// last one set, which belongs to the session's owner. Whoever only borrows the client uses `listen`,
// which takes nobody's place. `tell` calls them all.
import type { Binary } from '#/common/binary';
import type { JsonObject } from '#/common/json';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { AnnotationMessage } from './channels/annotations';
import type {
  ApproveUacFailure,
  BlackScreenError,
  PostureState,
  QualitySnapshot,
  RemoteAccount,
  RemoteDisplay,
  VideoSource,
} from './channels/hidMessages';
import type { ServiceStartupChange } from './channels/ProcMgrViewerChannel';
import type { ProcessEntry, ServiceEntry } from './channels/processesAndServices';
import type { QualityLevel, QualityStats } from './quality/linkQuality';

export type ConnectionStatus = {
  status: 'connecting' | 'connected' | 'reconnecting' | 'failed' | 'disconnected';
  /** The remote device, or null once the other side has ended the session. */
  peerId: string | null;
};

function slot<Values extends unknown[]>() {
  let held: ((...values: Values) => void) | undefined;
  const set = (callback: (...values: Values) => void): void => {
    held = callback;
  };
  const listeners = new Set<(...values: Values) => void>();
  return Object.assign(set, {
    /** Gives the way to stop listening. */
    listen(listener: (...values: Values) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    isSet: () => held !== undefined || listeners.size > 0,
    tell(...values: Values): void {
      held?.(...values);
      for (const listener of [...listeners]) listener(...values);
    },
  });
}

/** Several ways to stop listening, as one. */
export function together(...stops: (() => void)[]): () => void {
  return () => {
    for (const stop of stops) stop();
  };
}

export class CallbackSlots {
  // The way to a session, and its end; the status follows in a report of its own.
  readonly onStateChange = slot<[status: ConnectionStatus]>();
  readonly onConnectionRefused = slot<[reason: 'declined' | 'timeout']>();
  /** No answer for a moment: the host's user is being asked. */
  readonly onAwaitingHostDecision = slot<[]>();
  /** A phone host must have its screen capture allowed again; a reason says why it was not. */
  readonly onCaptureReauth = slot<[pending: boolean, reason?: string]>();
  readonly onApprovalPending = slot<[]>();
  readonly onApprovalApproved = slot<[]>();
  readonly onApprovalRejected = slot<[reason?: string]>();
  readonly onApprovalExpired = slot<[]>();
  readonly onEndedByHost = slot<[]>();
  readonly onSessionTerminated = slot<[reason: string]>();
  readonly onSharingStopped = slot<[]>();
  readonly onGuestTokenRequired = slot<[]>();
  readonly onGuestDenied = slot<[]>();
  readonly onGuestEnded = slot<[]>();
  readonly onGuestCannotView = slot<[]>();
  readonly onEmailNotVerified = slot<[]>();
  readonly onSolicitationRateLimited = slot<[]>();

  // Picture, sound and link.
  readonly onVideoData = slot<[image: Binary, width: number, height: number]>();
  readonly onRemoteVideoTrack = slot<[stream: MediaStream]>();
  /** The connection that carried the track is gone; the next one may send single images. */
  readonly onRemoteVideoTrackEnded = slot<[]>();
  readonly onAudioData = slot<[packet: Binary]>();
  readonly onQuality = slot<[level: QualityLevel, stats: QualityStats]>();

  // The control channel.
  readonly onHidChannelState = slot<[open: boolean]>();
  readonly onClipboardMessage = slot<[text: string]>();
  readonly onScreenInfo = slot<[width: number, height: number]>();
  readonly onSecureActive = slot<[active: boolean]>();
  readonly onInputSecure = slot<[active: boolean]>();
  readonly onApproveUacResult = slot<[ok: boolean, reason?: ApproveUacFailure]>();
  readonly onBlackScreen = slot<[on: boolean, error?: BlackScreenError]>();
  readonly onTorchState = slot<[on: boolean, available: boolean]>();
  readonly onControlState = slot<[available: boolean, isForGood?: boolean]>();
  readonly onPostureState = slot<[posture: PostureState]>();
  readonly onLiveStatsSnapshot = slot<[message: JsonObject]>();
  readonly onQualitySnapshot = slot<[snapshot: QualitySnapshot]>();
  readonly onVideoSource = slot<[source: VideoSource]>();
  readonly onRebootCapable = slot<[capable: boolean]>();
  readonly onHostAutoAccept = slot<[enabled: boolean]>();
  readonly onHostAutoLogin = slot<[enabled: boolean]>();
  readonly onPreloginHost = slot<[normalClientId?: string]>();
  readonly onSessionLocked = slot<[preloginAvailable: boolean]>();
  readonly onPreloginAccounts = slot<[accounts: RemoteAccount[], preselect?: string]>();
  readonly onPreloginLockedUser = slot<[user: RemoteAccount]>();
  readonly onUnlockResult = slot<[result: { ok: boolean; reason?: string }]>();
  readonly onChatMessage = slot<[text: string]>();
  readonly onDisplays = slot<[list: RemoteDisplay[], currentId: number]>();

  // The other channels.
  /** A new connection's channel has opened: whatever was said before did not reach its other end. */
  readonly onToolChannelOpen = slot<[channel: 'term' | 'procs']>();
  readonly onTerminalData = slot<[base64: string]>();
  readonly onTerminalExit = slot<[code: number | null]>();
  readonly onTerminalError = slot<[message: string]>();
  readonly onProcessList = slot<[list: ProcessEntry[]]>();
  readonly onServiceList = slot<[list: ServiceEntry[], abilities: { startupEditable: boolean }]>();
  /** `request` is the type of the request that succeeded, `target` what it acted on. */
  readonly onProcMgrOk = slot<[request: string, target: string, change?: ServiceStartupChange]>();
  readonly onProcMgrError = slot<[request: string, message: string]>();
  readonly onClipboardImage = slot<[png: Uint8Array<ArrayBuffer>]>();
  readonly onAnnotation = slot<[message: AnnotationMessage]>();
}
