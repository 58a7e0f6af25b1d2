// Plays the remote device's sound while it is switched on. A packet that comes too early is dropped,
// for sound that is late is worse than none.
import { type Binary, base64Of } from '#/common/binary';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';

const LOG_EVERY = 500;

export class AudioPlayer {
  #isEnabled = false;
  #isStarted = false;
  #packetCount = 0;

  setEnabled(enabled: boolean): void {
    if (enabled === this.#isEnabled) return;
    this.#isEnabled = enabled;
    if (!enabled) {
      this.#stop();
      return;
    }
    void ZqrAudio.startPlayer().then((isStarted) => {
      if (this.#isEnabled) this.#isStarted = isStarted;
      // Switched off while it started: nobody else would stop it.
      else void ZqrAudio.stopPlayer();
    });
  }

  onPacket(packet: Binary): void {
    if (!this.#isEnabled) return;
    this.#packetCount += 1;
    if (this.#packetCount === 1 || this.#packetCount % LOG_EVERY === 0) {
      console.info(
        `[AudioPlayer] ${this.#packetCount} packets, ${packet.length} bytes, playing: ${this.#isStarted}`,
      );
    }
    if (this.#isStarted && packet.length > 0) ZqrAudio.writePacket(base64Of(packet));
  }

  #stop(): void {
    this.#isStarted = false;
    this.#packetCount = 0;
    void ZqrAudio.stopPlayer();
  }
}
