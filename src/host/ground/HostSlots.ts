// What the host tells its owner. A slot is the function that sets its one callback, the last one set;
// `tell` calls it. A callback that fails is logged, so that no failure of the owner keeps a viewer in.
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import type { StoredAnnotation } from '#/webrtc/channels/AnnotationStore';
import type { PermLevel } from '#/webrtc/channels/hidMessages';
import type { HostGesture } from '../input/HidGestureTranslator';
import type { AndroidAction } from '../input/performInput';
import type { HostSignalingState } from './hostStatus';

type IncomingRequestInfo = {
  /** The account that asks. */
  hostId: string | undefined;
  unattended: boolean;
  guest: boolean;
  brandingOrgId: string | undefined;
};

export type ConsentRequest = {
  viewerId: string;
  requesterEmail: string | undefined;
  brandingOrgId: string | undefined;
  timeoutMs: number;
};

export type ConsentResolution = {
  viewerId: string;
  accepted: boolean;
  /** "terminated" is nobody's decision: the server or a stop ended all that was going on. */
  reason: 'accepted' | 'auto_accepted' | 'declined' | 'timeout' | 'superseded' | 'terminated';
  requesterEmail: string | undefined;
};

export type HostViewerEvent = {
  kind: 'joined' | 'left';
  viewerId: string;
  requesterEmail: string | undefined;
  brandingOrgId: string | undefined;
  mode: 'viewOnly' | 'control';
};

/** A null code withdraws the one that was given before. */
type SafetyCodeReport = {
  viewerId: string;
  code: string | null;
  requesterEmail: string | undefined;
};

function slot<Values extends unknown[]>() {
  let held: ((...values: Values) => void) | null = null;
  const set = (callback: ((...values: Values) => void) | null): void => {
    held = callback;
  };
  return Object.assign(set, {
    isSet: () => held !== null,
    tell(...values: Values): void {
      try {
        held?.(...values);
      } catch (error) {
        console.warn('[MVMobileHost] rappel en erreur:', error);
      }
    },
  });
}

export class HostSlots {
  // The link to the signalling server.
  readonly onSignalingStateChange = slot<[state: HostSignalingState]>();
  readonly onHostIdRefusedChange = slot<[refused: boolean]>();
  /** Every heartbeat, also those that the link makes up for while no timer runs. */
  readonly onHeartbeat = slot<[now: number]>();
  /** Only what arrives by itself, also while no timer runs: the server's ping, and news of the network. */
  readonly onSignOfLife = slot<[now: number]>();

  // The way in.
  readonly onIncomingRequest = slot<[request: IncomingRequestInfo]>();
  readonly onConsentRequest = slot<[request: ConsentRequest]>();
  readonly onConsentResolved = slot<[resolution: ConsentResolution]>();
  readonly onSafetyCode = slot<[report: SafetyCodeReport]>();
  /** True while nobody is in or on the way in. */
  readonly onCaptureIdle = slot<[idle: boolean]>();

  // Who is in.
  /** The first viewer has come, or the last one has gone. */
  readonly onStateChange = slot<[status: ConnectionStatus]>();
  readonly onViewersChanged = slot<[count: number]>();
  readonly onViewerEvent = slot<[event: HostViewerEvent]>();
  readonly onViewOnly = slot<[viewerId: string, on: boolean]>();
  readonly onPermLevel = slot<[viewerId: string, level: PermLevel]>();

  // What viewers do.
  readonly onGesture = slot<[gesture: HostGesture, viewerId: string]>();
  readonly onAndroidAction = slot<[action: AndroidAction, viewerId: string]>();
  readonly onBlackScreen = slot<[on: boolean]>();
  readonly onTorch = slot<[on: boolean]>();
  readonly onChatMessage = slot<[viewerId: string, text: string]>();
  readonly onClipboardMessage = slot<[text: string]>();
  readonly onWatermarkChanged = slot<[identity: string | null]>();
  readonly onRemoteAudioStream = slot<[viewerId: string, stream: MediaStream | null]>();
  readonly onMicState = slot<[viewerId: string, on: boolean]>();
  readonly onCollectTelemetry = slot<[viewerId: string, requestId: string]>();
  readonly onRunScript =
    slot<[viewerId: string, requestId: string, shell: string, script: string]>();
  readonly onAnnotationsChanged = slot<[active: StoredAnnotation[]]>();
}
