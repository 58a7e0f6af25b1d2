// Keeps the phone's notice of the running transfer true, and takes it away with the session.
import { useEffect } from 'react';
import {
  decideService,
  type NoticeDecision,
  noticeText,
  stopIntent,
  type TransferNotice,
} from '#/files/panel/transferNotice';
import { translate } from '#/i18n/i18n';
import { TransferSync } from '#/platform/notifications/TransferSync';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

export function useTransferNotice(client: BorrowedClient | null): void {
  useEffect(() => {
    let shown: TransferNotice | null = null;
    const carryOut = ({ next, intent }: NoticeDecision) => {
      shown = next;
      if (intent.action === 'stop') TransferSync.stop();
      if (!('notice' in intent)) return;
      const { filename, percent } = intent.notice;
      const text = noticeText(intent.notice, translate);
      if (intent.action === 'update') TransferSync.update(filename, text, percent);
      else TransferSync.start(translate('files.fgsChannel'), filename, text, percent);
    };
    const stopListening = client?.onFileTransferProgress((line) =>
      carryOut(decideService(shown, line)),
    );
    return () => {
      stopListening?.();
      carryOut(stopIntent(shown));
    };
  }, [client]);
}
