// What can go wrong on the file channel, in the words that peers exchange and other code compares.
import { translate } from '#/i18n/i18n';
import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';

export const CHANNEL_CLOSED = 'Canal fichiers fermé';
/** The reason with which an owner closes the engine of a channel that closed by itself. */
export const CHANNEL_LOST = 'Connexion interrompue — canal fichiers fermé';
export const ALREADY_BUSY = 'Un transfert est déjà en cours';

export const NOT_SERVING = 'Refusé : cet appareil ne sert pas ses fichiers au pair';
export const HOST_BUSY = 'Hôte occupé par un autre transfert';
export const MKDIR_UNSUPPORTED = 'Création de dossier non prise en charge sur cet appareil';

export const LISTING_TIMEOUT = 'Listing distant : délai dépassé';
export const MKDIR_TIMEOUT = 'Création de dossier : aucune réponse de l’hôte';
export const BEGIN_TIMEOUT =
  "L'hôte n'a pas répondu à la demande de téléchargement (délai dépassé)";
export const ACK_TIMEOUT = "Pas de confirmation d'écriture de l'hôte (délai dépassé)";

export const STALL_ERROR =
  'Transfert bloqué — connexion saturée ou interrompue. Réessaie dans un instant.';
export const STALL_ERROR_RESTRICTED =
  'Transfert interrompu — votre mode restreint bloque les fichiers.';
export const READ_ERROR =
  'Lecture du fichier interrompue — envoi abandonné pour ne pas livrer un fichier incomplet.';
export const RECV_STALL_ERROR =
  'Transfert interrompu — le pair ne répond plus. Réessaie dans un instant.';

export const RESUME_MISMATCH_ERROR =
  'Reprise impossible — le fichier a changé depuis l’interruption. Relance le téléchargement.';
export const RESUME_GAVE_UP = 'Reprise impossible — relancez le téléchargement.';
export const SEND_RESUME_GAVE_UP =
  "Envoi interrompu — reprise abandonnée après plusieurs tentatives. Relancez l'envoi.";

/** A phone begins its refusal with one of these in brackets, and the viewer says it in its own words. */
export const SHARE_CHANGED_CODE = 'share_changed';
export const SHARE_STOPPED_CODE = 'share_stopped';
const SHARE_TAG = new RegExp(`^\\[(${SHARE_CHANGED_CODE}|${SHARE_STOPPED_CODE})\\]\\s*`);

export function shortFileError(received: number, announced: number): string {
  return `Fichier incomplet : ${received} octets reçus sur ${announced} annoncés.`;
}

export const MKDIR_ERROR_CODES = [
  'exists',
  'invalid_name',
  'invalid_parent',
  'denied',
  'unsupported',
  'io',
  'no_reply',
] as const;

export type MkdirErrorCode = (typeof MKDIR_ERROR_CODES)[number];

export class MkdirError extends Error {
  readonly code: MkdirErrorCode;

  constructor(message: string, code: MkdirErrorCode) {
    super(message);
    this.code = code;
  }
}

export function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}

/** A phone tags the refusals that a viewer can put into its own language. */
function parseHostError(error: string): { code?: string; message: string } {
  const tag = SHARE_TAG.exec(error);
  return tag ? { code: tag[1], message: error.slice(tag[0].length) } : { message: error };
}

/** What a row says of a failure, on this side or the other. */
export function shownReason(error: string): string {
  if (error === NO_SPACE_LEFT) return translate('files.diskFull');
  const { code, message } = parseHostError(error);
  if (code === SHARE_STOPPED_CODE) return translate('files.shareStopped');
  return code === SHARE_CHANGED_CODE ? translate('files.shareChanged') : message;
}
