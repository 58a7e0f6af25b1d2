// What the assistant may look at without asking, and the words in which it is told what is there.
import type { CopilotToolCall } from '#/api/assistant';
import { asText } from '#/common/json';
import type { DirectoryListing, FileInfo } from '#/files/engine/listing';
import { withoutFinalSeparators } from '#/files/panel/panelPaths';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { Unanswered } from '#/webrtc/channels/toolRequesters';
import { NotHere } from '../shared/outcome';

type Observed = Pick<BorrowedClient, 'getFileTransfer' | 'requestTelemetry'>;

const RETRY_DELAY_MS = 1200;
const LISTING_LINES = 200;
const TIMEOUT = /délai dépassé|delai depasse|timeout|listing distant/i;

/** What took too long is tried once more. */
export function makeReadOnlyToolRunner(client: Observed) {
  return async (call: CopilotToolCall): Promise<string> => {
    try {
      return await observe(client, call);
    } catch (failure) {
      if (!isTimeoutError(failure)) throw failure;
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      return observe(client, call);
    }
  };
}

function isTimeoutError(failure: unknown): boolean {
  return TIMEOUT.test(failure instanceof Error ? failure.message : String(failure));
}

/** To another computer, to which Windows would introduce itself with its user's account. Whoever names a
 * file can talk an assistant into that, and nobody is asked before it looks. */
function leadsElsewhere(path: string): boolean {
  // From a disk that is named in this way, ".." leads out to all that Windows knows.
  const isLocal = /^[\\/]([\\/][?.]|\?\?)[\\/][a-z]:/i.test(path) && !/[\\/]\s*\.\./.test(path);
  return !isLocal && /^[\\/]([\\/]|\?\?)/.test(path);
}

function argPath(args: CopilotToolCall['args']): string {
  const path = asText(args.path)?.trim();
  if (!path) throw new NotHere('Chemin absolu manquant.');
  if (leadsElsewhere(path)) {
    throw new NotHere("Chemin réseau refusé : seuls les disques de l'appareil sont observés.");
  }
  return path;
}

async function observe(client: Observed, { tool, args }: CopilotToolCall): Promise<string> {
  if (tool === 'collect_telemetry') return client.requestTelemetry();
  if (tool !== 'list_directory' && tool !== 'get_file_info') {
    throw new NotHere(`Outil non pris en charge côté client : ${tool}`);
  }
  const path = argPath(args);
  const files = client.getFileTransfer();
  if (!files) throw new Unanswered('Canal de fichiers indisponible (non connecté).', 'unsent');
  if (tool === 'list_directory') return formatListing(await files.listRemote(path));
  const entry = findEntry(await files.listRemote(dirnameOf(path)), path);
  return entry ? formatFileInfo(entry) : `Fichier introuvable : ${path}`;
}

const lastSeparator = (path: string) => Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\'));

function dirnameOf(path: string): string {
  const whole = withoutFinalSeparators(path);
  const at = lastSeparator(whole);
  if (at < 0) return whole;
  const folder = whole.slice(0, at);
  return /^[a-z]:$/i.test(folder) ? `${folder}\\` : folder || '/';
}

function basenameOf(path: string): string {
  const whole = withoutFinalSeparators(path);
  return whole.slice(lastSeparator(whole) + 1);
}

function findEntry({ items }: DirectoryListing, path: string): FileInfo | undefined {
  const wanted = withoutFinalSeparators(path).toLowerCase();
  return (
    items.find((entry) => withoutFinalSeparators(entry.path).toLowerCase() === wanted) ??
    items.find((entry) => entry.name.toLowerCase() === basenameOf(wanted))
  );
}

function formatListing({ path, total_folders, total_files, items }: DirectoryListing): string {
  const lines = items.slice(0, LISTING_LINES).map(({ is_directory, name, size, modified }) => {
    const date = formatModified(modified);
    return (is_directory ? `DIR  ${name}` : `FILE ${name} ${size} o`) + (date && `  ${date}`);
  });
  const more = items.length - LISTING_LINES;
  if (more > 0) lines.push(`… (${more} entrée(s) supplémentaire(s) tronquée(s))`);
  const header = `Dossier ${path} — ${total_folders} dossier(s), ${total_files} fichier(s)`;
  return `${header}\n${lines.join('\n')}`;
}

function formatFileInfo(entry: FileInfo): string {
  const date = formatModified(entry.modified);
  const attributes = [
    entry.is_hidden && 'caché',
    entry.is_system && 'système',
    entry.is_readonly && 'lecture seule',
  ].filter(Boolean);
  return [
    `${entry.name} — ${entry.is_directory ? 'dossier' : 'fichier'}`,
    `chemin : ${entry.path}`,
    !entry.is_directory && `taille : ${entry.size} octets`,
    date && `modifié : ${date}`,
    attributes.length > 0 && `attributs : ${attributes.join(', ')}`,
  ]
    .filter(Boolean)
    .join('\n');
}

/** The day in UTC, or the empty text. A listing's times are seconds, whatever the host sent. */
function formatModified(seconds: number): string {
  const date = new Date(seconds * 1000);
  return date.getTime() > 0 ? (date.toISOString().split('T')[0] ?? '') : '';
}
