// The notice of a running transfer. The native module shows it as a foreground service; a build without
// one shows an ordinary notification. A transfer never hears of a notice that failed.
import { nativeModule } from '../modules/nativeModule';
import { progressNotice } from './progressNotice';

const NO_PERCENT = -1;

const shower = () => nativeModule('TransferSync') ?? progressNotice;

async function quietly(call: () => Promise<unknown>): Promise<void> {
  try {
    await call();
  } catch (error) {
    console.warn('[TransferSync]', error);
  }
}

export const TransferSync = {
  start(channelName: string, title: string, text: string, percent: number | null): void {
    void quietly(() => shower().start(channelName, title, text, percent ?? NO_PERCENT));
  },
  update(title: string, text: string, percent: number | null): void {
    void quietly(() => shower().update(title, text, percent ?? NO_PERCENT));
  },
  stop(): void {
    void quietly(() => shower().stop());
  },
};
