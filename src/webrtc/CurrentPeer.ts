// The peer connection that a session has right now, if any, with its channels and all that rides on it. A
// reconnection puts another in its place.
import type {
  AudioCapture,
  DataChannel,
  IceCandidate,
  IceServer,
  PeerConfiguration,
} from '#/platform/webrtc/peerTypes';
import type { PeerConnection } from '#/platform/webrtc/webrtc';
import type { CallbackSlots } from './CallbackSlots';
import type { ChannelClient } from './channels/serveChannel';
import type { SessionMessage } from './hostReports';
import { MicUplink } from './microphone/MicUplink';
import { PeerLink } from './peer/PeerLink';
import { QualityPoll } from './quality/QualityPoll';
import { SessionChannels } from './SessionChannels';

export type PeerEnv = {
  createPeerConnection: (configuration: PeerConfiguration) => PeerConnection;
  captureMicrophone: () => Promise<AudioCapture>;
};

/** Whoever holds the session. */
type PeerOwner = {
  sendCandidate: (candidate: IceCandidate) => void;
  /** It is up, or down. */
  onChange: () => void;
  onOfferOutdated: () => void;
  onMessage: (message: SessionMessage) => void;
  serveFiles: (channel: DataChannel) => ChannelClient;
};

export class CurrentPeer {
  readonly microphone: MicUplink;
  readonly quality: QualityPoll;
  allowAudioSend = true;
  micMuter: ((muted: boolean) => void) | undefined;
  readonly #env: PeerEnv;
  readonly #slots: CallbackSlots;
  #iceServers: IceServer[];
  #link: PeerLink | null = null;
  #channels: SessionChannels | null = null;

  constructor(iceServers: IceServer[], slots: CallbackSlots, env: PeerEnv) {
    this.#iceServers = iceServers;
    this.#slots = slots;
    this.#env = env;
    this.microphone = new MicUplink(env.captureMicrophone);
    this.quality = new QualityPoll(slots.onQuality);
  }

  get channels(): SessionChannels | null {
    return this.#channels;
  }

  get link(): PeerLink | null {
    return this.#link;
  }

  /** A host that has left closes its channels well before its silence shows in the connection. */
  carries(): boolean {
    return this.#link?.isUp === true && this.#channels?.isAlive === true;
  }

  useServers(iceServers: IceServer[]): void {
    this.#iceServers = iceServers;
    this.#link?.useServers(iceServers);
  }

  watchQuality(on: boolean): void {
    if (on && this.#link) this.quality.startStatsPolling(this.#link.connection);
    else this.quality.stopStatsPolling();
  }

  open(preferAv1: boolean, owner: PeerOwner): PeerLink {
    const link = new PeerLink(this.#env.createPeerConnection, {
      iceServers: this.#iceServers,
      preferAv1,
      allowAudioSend: this.allowAudioSend,
      sendCandidate: owner.sendCandidate,
      onState: (state) => {
        if (['connected', 'disconnected', 'failed'].includes(state)) owner.onChange();
      },
      onVideoTrack: this.#slots.onRemoteVideoTrack.tell,
      onOfferOutdated: owner.onOfferOutdated,
    });
    this.#link = link;
    this.microphone.attach(link.audioSender);
    this.#channels = new SessionChannels(
      link.connection,
      this.#slots,
      owner.onMessage,
      owner.serveFiles,
    );
    return link;
  }

  /** Waits with the connection's end for the last words, if somebody wants to know when they were heard. */
  close(whenHeard?: () => void): void {
    const link = this.#link;
    const channels = this.#channels;
    if (!link) return;
    // Whoever hears the channels close may end the session right away.
    this.#link = null;
    this.#channels = null;
    this.quality.stopStatsPolling();
    this.microphone.attach(null);
    this.micMuter?.(true);
    if (whenHeard) {
      channels?.close(() => {
        link.close();
        whenHeard();
      });
    } else {
      channels?.close();
      link.close();
    }
    this.#slots.onRemoteVideoTrackEnded.tell();
  }
}
