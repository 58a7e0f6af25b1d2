// What the screens know of this phone as a host, and what they can ask of it.
import type { PublicBranding } from '#/api/organizations';
import type { TextKey } from '#/i18n/i18n';
import type { CameraFacing } from '#/platform/capture/media';
import type { TorchRefusal } from '#/platform/capture/ZqrTorch';
import type { VideoSource } from '#/webrtc/channels/hidMessages';
import type { SessionEvent } from '../events/sessionEvents';
import type { ChatBannerState } from './bannerText';
import type { HostStatus } from './hostStatus';

export type ShareMode = VideoSource;

export const DEFAULT_SHARE_MODE: ShareMode = 'screen';
export const DEFAULT_CAMERA_FACING: CameraFacing = 'environment';

export type WaitingViewer = {
  /** Tells this request from another of the same viewer. */
  seq: number;
  viewerId: string;
  requesterEmail: string | undefined;
  /** When it is declined by itself. */
  expiresAt: number;
  branding?: PublicBranding;
};

export type ConnectedViewer = {
  viewerId: string;
  label: string | undefined;
  /** Of the organisation in whose name a guest is helped. */
  branding?: PublicBranding;
};

export type HostSafetyCode = {
  viewerId: string;
  code: string;
  requesterEmail: string | undefined;
};

export type ChatLine = {
  id: number;
  /** Null for what the phone's user wrote. */
  sender: string | null;
  text: string;
  /** Nobody was there to take what the phone's user wrote. */
  isUnsent: boolean;
};

export type HostValues = {
  status: HostStatus;
  /** Why the last start failed. */
  error: string | null;
  /** It failed on the way to the server; the capture is not to blame. */
  hasNoLine: boolean;
  /** The last start ended because the user said no to Android's question. */
  captureDeclined: boolean;
  /** The service lists this phone under another account. */
  registeredElsewhere: boolean;
  /** The signalling server keeps this ID for another account. */
  hostIdRefused: boolean;
  /** The server has turned this host away: whoever is in stays, and nobody else can come. */
  isTurnedAway: boolean;
  clientId: string | null;

  /** Connected viewers, view-only ones included. */
  viewerCount: number;
  viewers: readonly ConnectedViewer[];
  viewOnlyCount: number;
  /** Viewers who control the phone, but without its files and clipboard. */
  restrictedCount: number;
  /** The organisation that helps a guest: that of a viewer who is in. */
  guestBranding: PublicBranding | null;
  /** In the order of their arrival. */
  pendingConsents: readonly WaitingViewer[];
  hostSafetyCodes: readonly HostSafetyCode[];
  sessionEvents: readonly SessionEvent[];

  shareMode: ShareMode;
  /** Android has ended the screen's capture, and those who are in or come see nothing. */
  isScreenLost: boolean;
  shareModeSwitching: boolean;
  shareModeError: string | null;
  cameraFacing: CameraFacing;
  torchOn: boolean;
  torchAvailable: boolean;
  torchError: TorchRefusal | null;
  rearNoFlash: boolean;

  chatBanner: ChatBannerState | null;
  chatLines: readonly ChatLine[];
  /** Typed, and not yet sent. */
  chatDraft: string;
  isChatOpen: boolean;
  /** Messages that came while nothing but a banner showed them. */
  unreadChat: number;
  clipboardReceived: boolean;
  /** Somebody has just taken what the user sent. */
  clipboardSent: boolean;
  imeAutoSwitchFailed: boolean;
};

export type HostCommands = {
  /** Has Android ask again for a screen that is lost. */
  showScreenAgain: () => void;
  /** Does nothing while the phone is shared. */
  start: (deviceName?: string, mode?: ShareMode) => Promise<void>;
  /** Ends once nothing of the run is left. */
  stop: () => Promise<void>;
  switchShareMode: (mode: ShareMode) => void;
  switchCamera: () => void;
  toggleTorch: () => void;
  /** Answers the request that the user has read, and not one that took its place meanwhile. */
  acceptConsent: (viewerId: string, seq: number) => void;
  declineConsent: (viewerId: string, seq: number) => void;
  dismissSafetyCode: (viewerId: string) => void;
  sendClipboardToPc: () => void;
  openChat: () => void;
  closeChat: () => void;
  draftChat: (chatDraft: string) => void;
  sendChat: (text: string) => void;
  dismissChatBanner: () => void;
};

export type MobileHostState = HostValues & HostCommands;

/** What holds once a run has ended. The rest stays as the run left it, until the next start. */
export const NOBODY_IN = {
  status: 'idle',
  hostIdRefused: false,
  isTurnedAway: false,
  viewerCount: 0,
  viewers: [],
  viewOnlyCount: 0,
  restrictedCount: 0,
  guestBranding: null,
  pendingConsents: [],
  hostSafetyCodes: [],
  isScreenLost: false,
  shareModeSwitching: false,
  shareModeError: null,
  chatBanner: null,
  clipboardReceived: false,
  clipboardSent: false,
  imeAutoSwitchFailed: false,
} satisfies Partial<HostValues>;

/** A conversation outlives its run, for what was written last may be read late. It ends with the next start,
 * or with its user's account. */
export const NO_CHAT = {
  chatBanner: null,
  chatLines: [],
  chatDraft: '',
  isChatOpen: false,
  unreadChat: 0,
} satisfies Partial<HostValues>;

export const CHAT_IN_SIGHT = { isChatOpen: true, chatBanner: null, unreadChat: 0 };

export const AT_REST: HostValues = {
  ...NOBODY_IN,
  ...NO_CHAT,
  error: null,
  hasNoLine: false,
  captureDeclined: false,
  registeredElsewhere: false,
  clientId: null,
  sessionEvents: [],
  shareMode: DEFAULT_SHARE_MODE,
  cameraFacing: DEFAULT_CAMERA_FACING,
  torchOn: false,
  torchAvailable: false,
  torchError: null,
  rearNoFlash: false,
};

export function isHostSharing(status: HostStatus): boolean {
  return status !== 'idle' && status !== 'error';
}

/** Nobody new can come; that somebody is in matters more. */
export function isIdOwned({ status, hostIdRefused }: HostValues): boolean {
  return isHostSharing(status) && hostIdRefused && status !== 'viewer-connected';
}

/** Somebody who is in may have what the phone's user copies. */
export function sharesClipboard(host: HostValues): boolean {
  return host.viewerCount > host.viewOnlyCount + host.restrictedCount;
}

/** For the screens on which those who are in are only mentioned. */
export function whatViewersSee({ shareMode, isScreenLost }: HostValues): TextKey {
  if (isScreenLost) return 'host.statusSub_starting';
  return shareMode === 'camera'
    ? 'host.statusSub_viewer-connected_camera'
    : 'host.statusSub_viewer-connected';
}
