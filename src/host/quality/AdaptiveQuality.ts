// Fits the video to each viewer's link: a bitrate ladder a viewer, one frame-rate ladder for all, and a
// fixed level for whoever has chosen one.
import type { ManualQuality, QualitySnapshot } from '#/webrtc/channels/hidMessages';
import {
  bitrateForTier,
  classifyBitrateSample,
  fpsCapForTier,
  INITIAL_ADAPTER_STATE,
  LOWEST_BITRATE_TIER,
  LOWEST_FPS_TIER,
  MANUAL_QUALITY_TIERS,
  type QualityAdapterState,
  type QualitySample,
  stepAdapter,
  type Tiers,
  worstFpsClass,
} from './qualityLadder';

export interface AdaptedPeer {
  readonly manualLevel: ManualQuality;
  readonly isHudSubscribed: boolean;
  isConnected(): boolean;
  collectVideoTxStats(): Promise<QualitySample | null>;
  /** Does nothing when these limits hold already. */
  setVideoLimits(bitrateKbps: number, fpsCap: number): Promise<void>;
  sendQualitySnapshot(snapshot: Tiers & QualitySnapshot): void;
}

const isAdapted = (peer: AdaptedPeer) => peer.isConnected() && peer.manualLevel === 'auto';

export class AdaptiveQuality {
  /** A viewer's ladder goes with its peer: a new peer starts at the top. */
  readonly #bitrateAdapters = new WeakMap<AdaptedPeer, QualityAdapterState>();
  #fpsAdapter = INITIAL_ADAPTER_STATE;
  #adaptInFlight = false;

  /** One round of samples and steps; skipped while the one before still runs. */
  async runAdaptationTick(peers: AdaptedPeer[]): Promise<void> {
    if (this.#adaptInFlight || !peers.some((peer) => peer.isConnected())) return;
    this.#adaptInFlight = true;
    try {
      const samples: QualitySample[] = [];
      for (const peer of peers) {
        const sample = isAdapted(peer) ? await peer.collectVideoTxStats() : null;
        if (!sample || !isAdapted(peer)) continue;
        samples.push(sample);
        const verdict = classifyBitrateSample(sample);
        const next = stepAdapter(this.#adapterOf(peer), verdict, LOWEST_BITRATE_TIER);
        this.#bitrateAdapters.set(peer, next);
      }
      this.#fpsAdapter = stepAdapter(this.#fpsAdapter, worstFpsClass(samples), LOWEST_FPS_TIER);
      for (const peer of peers) if (isAdapted(peer)) await this.apply(peer);
      for (const peer of peers) if (peer.isConnected() && peer.isHudSubscribed) this.#report(peer);
    } finally {
      this.#adaptInFlight = false;
    }
  }

  /** Gives a peer the limits of its chosen level, or of its ladders. */
  apply(peer: AdaptedPeer): Promise<void> {
    const { bitrateTierIndex, fpsTierIndex } = this.#tiersOf(peer);
    return peer.setVideoLimits(bitrateForTier(bitrateTierIndex), fpsCapForTier(fpsTierIndex));
  }

  /** The last viewer has left. */
  reset(): void {
    this.#fpsAdapter = INITIAL_ADAPTER_STATE;
  }

  #report(peer: AdaptedPeer): void {
    const { bitrateTierIndex, fpsTierIndex } = this.#tiersOf(peer);
    peer.sendQualitySnapshot({
      bitrateTierIndex,
      bitrateKbps: bitrateForTier(bitrateTierIndex),
      fpsTierIndex,
      fpsCap: fpsCapForTier(fpsTierIndex),
      manual: peer.manualLevel !== 'auto',
      manualLevel: peer.manualLevel,
    });
  }

  #tiersOf(peer: AdaptedPeer): Tiers {
    if (peer.manualLevel !== 'auto') return MANUAL_QUALITY_TIERS[peer.manualLevel];
    return {
      bitrateTierIndex: this.#adapterOf(peer).tierIndex,
      fpsTierIndex: this.#fpsAdapter.tierIndex,
    };
  }

  #adapterOf(peer: AdaptedPeer): QualityAdapterState {
    return this.#bitrateAdapters.get(peer) ?? INITIAL_ADAPTER_STATE;
  }
}
