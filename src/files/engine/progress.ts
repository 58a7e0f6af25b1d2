// What the engine tells of a transfer: its progress lines, and what is left of it when it is cut.

export type TransferDirection = 'upload' | 'download';

export type FileTransferProgress = {
  id: string;
  filename: string;
  direction: TransferDirection;
  /** From the start of the file, also when it was resumed. */
  bytesTransferred: number;
  /** 0 while unknown. */
  totalBytes: number;
  status: 'active' | 'completed' | 'failed' | 'cancelled';
  error?: string;
  /** On a completed line: where the receiving side saved the file. */
  savedPath?: string;
  paused?: true;
  /** A pause made here waits for the peer's bytes to stop. */
  pausePending?: true;
  /** The peer ignored the pause, and the transfer goes on. */
  pauseUnsupported?: true;
  /** On a failed line: the transfer will go on by itself. */
  resumePending?: true;
};

/** A transfer that was cut, and the part of its file that is kept so that it can go on later. */
export type PartialTransfer = {
  id: string;
  filename: string;
  /** Where the kept bytes lie on this device; empty when there are none. */
  path: string;
  bytes: number;
  total: number;
  /** Of a download only. */
  remotePath?: string;
  destDir?: string;
  /** The user had paused it here, so it goes on only when they say so. */
  paused?: true;
};

/** What an upload needs to be sent again. */
export type SendIntent = {
  id: string;
  localPath: string;
  filename: string;
  size: number;
  destDir?: string;
  paused?: true;
};

export function canResumeFrom(
  partial: PartialTransfer,
): partial is PartialTransfer & { remotePath: string } {
  return isUnfinished(partial) && Boolean(partial.remotePath);
}

/** A download of which nothing has come yet is simply asked for once more. */
export function canAskAgain(
  partial: PartialTransfer,
): partial is PartialTransfer & { remotePath: string } {
  return canResumeFrom(partial) || (partial.path === '' && Boolean(partial.remotePath));
}

export function keepForIncomingResume(partial: PartialTransfer): boolean {
  return isUnfinished(partial) && partial.path !== '';
}

function isUnfinished({ bytes, total }: PartialTransfer): boolean {
  return bytes > 0 && bytes < total;
}
