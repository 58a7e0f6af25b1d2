// The capture of what this phone plays, and the player of a remote device's sound. Nothing here
// throws: a missing module hears and plays nothing.
import { agrees, attempt } from '../modules/attempt';
import { eventText } from '../modules/eventText';
import { nativeModule, onModuleEvent } from '../modules/nativeModule';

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
    const heard = eventText(listener);
    return native && { remove: onModuleEvent('ZqrAudio', 'ZqrAudioPacket', heard) };
  },

  /** Gives whether the player runs. */
  async startPlayer(): Promise<boolean> {
    try {
      return (await native?.startPlayer()) === true;
    } catch (error) {
      console.warn('[ZqrAudio] startPlayer:', error);
      return false;
    }
  },

  writePacket(base64: string): void {
    void attempt(() => native?.writePacket(base64));
  },

  async stopPlayer(): Promise<void> {
    await attempt(() => native?.stopPlayer());
  },
};
