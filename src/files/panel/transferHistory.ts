// The list of a session's transfers, one line each and the newest first, and what may leave it.
import type { FileTransferProgress } from '../engine/progress';

type Lines = readonly FileTransferProgress[];

/** A cancel that is told without a count keeps the one that the list showed. */
function keepCountOnCancel(
  previous: FileTransferProgress,
  line: FileTransferProgress,
): FileTransferProgress {
  const { bytesTransferred } = previous;
  const hasLostCount = line.status === 'cancelled' && line.bytesTransferred < bytesTransferred;
  return hasLostCount ? { ...line, bytesTransferred } : line;
}

export function upsert(lines: Lines, line: FileTransferProgress): Lines {
  if (!lines.some(({ id }) => id === line.id)) return [line, ...lines];
  return lines.map((known) => (known.id === line.id ? keepCountOnCancel(known, line) : known));
}

/** It is over: it neither runs nor waits to go on. */
export function peutEtreRetire({ status, resumePending }: FileTransferProgress): boolean {
  return status !== 'active' && !resumePending;
}

export function viderHistorique(lines: Lines): Lines {
  return lines.filter((line) => !peutEtreRetire(line));
}

export function retirerDeLHistorique(lines: Lines, id: string): Lines {
  return lines.filter((line) => line.id !== id || !peutEtreRetire(line));
}

export function aQuelqueChoseARetirer(lines: Lines): boolean {
  return lines.some(peutEtreRetire);
}
