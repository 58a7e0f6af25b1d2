// The player of a remote device's sound. Nothing here throws: a missing module plays nothing.
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('ZqrAudio');

export const ZqrAudio = {
  isAvailable: () => native !== null,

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
    await native?.stopPlayer().catch(() => undefined);
  },
};
