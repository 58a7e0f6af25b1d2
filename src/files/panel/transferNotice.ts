// When the phone's notice of a running transfer appears, changes and goes, and what it says.
import type { Translate } from '#/i18n/i18n';
import type { FileTransferProgress, TransferDirection } from '../engine/progress';
import { percentOf } from './transferFigures';

export type TransferNotice = {
  id: string;
  filename: string;
  direction: TransferDirection;
  percent: number | null;
  paused: boolean;
};

export type NoticeDecision = {
  next: TransferNotice | null;
  intent: { action: 'start' | 'update'; notice: TransferNotice } | { action: 'stop' | 'none' };
};

export function stopIntent(current: TransferNotice | null): NoticeDecision {
  return { next: null, intent: { action: current ? 'stop' : 'none' } };
}

export function decideService(
  current: TransferNotice | null,
  line: FileTransferProgress,
): NoticeDecision {
  const { id, filename, direction } = line;
  const unchanged: NoticeDecision = { next: current, intent: { action: 'none' } };
  if (line.status !== 'active') return current?.id === id ? stopIntent(current) : unchanged;
  const notice = { id, filename, direction, percent: percentOf(line), paused: !!line.paused };
  if (current?.id !== id) return { next: notice, intent: { action: 'start', notice } };
  const isSame =
    current.percent === notice.percent &&
    current.paused === notice.paused &&
    current.filename === filename;
  return isSame ? unchanged : { next: notice, intent: { action: 'update', notice } };
}

export function noticeText({ paused, percent, direction }: TransferNotice, t: Translate): string {
  const isDownload = direction === 'download';
  if (percent === null) {
    if (paused) return t('files.statusPaused');
    return t(isDownload ? 'files.fgsDownload' : 'files.fgsUpload');
  }
  if (paused) return t('files.fgsPausedPct', { percent });
  return t(isDownload ? 'files.fgsDownloadPct' : 'files.fgsUploadPct', { percent });
}
