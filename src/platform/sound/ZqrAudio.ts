// The capture of what this phone plays, and the player of a remote device's sound. Nothing here
// throws: a missing module hears and plays nothing.
import { agrees, attempt } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('ZqrAudio');

export const ZqrAudio = {
  isAvailable: () => native !== null,

  isCaptureAvailable: () => agrees(() => native?.isCaptureAvailable()),

  /** Gives whether packets come now. */
  async startCapture(): Promise<boolean> {
    try {
      return (await native?.startCapture()) === true;
    } catch (error) {
      console.warn('[ZqrAudio] startCapture:', error);
      return false;
    }
  },

  async stopCapture(): Promise<void> {
    await attempt(() => native?.stopCapture());
  },

  addPacketListener(listener: (base64: string) => void): { remove(): void } | null {
    const subscription = native?.addListener('ZqrAudioPacket', (packet) => {
      if (typeof packet === 'string') listener(packet);
    });
    return subscription ?? null;
  },

  /** Gives whether the player runs. */
  async startPlayer(): Promise<boolean> {
    try {
      return (await native?.startPlayer()) ?? false;
    } catch (error) {
      console.warn('[ZqrAudio] startPlayer:', error);
      return false;
    }
  },

  writePacket(base64: string): void {
    native?.writePacket(base64);
  },

  async stopPlayer(): Promise<void> {
    await attempt(() => native?.stopPlayer());
  },
};
