// The names that a new folder may have. The rules are Windows': only its agents create folders.
import type { Translate } from '#/i18n/i18n';

/**
 * Checks a folder name against the rules, words the problem found, and proposes a free name. The
 * checks run in a fixed order and stop at the first problem, so a name with several faults gets
 * one message. The proposal goes through the same check before it is handed out.
 */
const MAX_FOLDER_NAME = 255;
const FORBIDDEN_FOLDER_CHARS = /[\\/:*?"<>|]/;
const RESERVED_FOLDER_NAMES = /^(CON|PRN|AUX|NUL|COM[1-9]|LPT[1-9])$/i;

type FolderNameProblem =
  | { kind: 'empty' | 'tooLong' | 'control' | 'trailingDotOrSpace' }
  | { kind: 'forbiddenChar'; char: string }
  | { kind: 'reserved'; name: string };

const isControl = (char: string) => char < ' ' || (char >= '\x7f' && char <= '\x9f');

export function folderNameProblem(name: string): FolderNameProblem | null {
  if (name.trim() === '') return { kind: 'empty' };
  // The length is in UTF-16 units, so an emoji such as 😀 counts as two.
  if (name.length > MAX_FOLDER_NAME) return { kind: 'tooLong' };
  const char = FORBIDDEN_FOLDER_CHARS.exec(name)?.[0];
  if (char) return { kind: 'forbiddenChar', char };
  if ([...name].some(isControl)) return { kind: 'control' };
  if (/[. ]$/.test(name)) return { kind: 'trailingDotOrSpace' };
  // What counts is the part before the first dot, without spaces at its end: "COM1 .txt" gives
  // "COM1", which is reserved. A leading space stays, so " con" passes.
  const base = name.split('.')[0]?.trimEnd() ?? '';
  return RESERVED_FOLDER_NAMES.test(base) ? { kind: 'reserved', name: base } : null;
}

/** An empty name needs no explaining. */
export function folderNameMessage(problem: FolderNameProblem, t: Translate): string | null {
  switch (problem.kind) {
    case 'empty':
      return null;
    case 'tooLong':
      return t('files.newFolderErrTooLong', { max: MAX_FOLDER_NAME });
    case 'forbiddenChar':
      return t('files.newFolderErrChar', { char: problem.char });
    case 'control':
      return t('files.newFolderErrControl');
    case 'trailingDotOrSpace':
      return t('files.newFolderErrTrailing');
    case 'reserved':
      return t('files.newFolderErrReserved', { name: problem.name });
  }
}

/** Windows takes two names for one when they have the same key. */
const folderNameKey = (name: string) => name.replace(/(?<![. ])[. ]+$/, '').toLowerCase();

export function firstFreeFolderName(base: string, existingNames: readonly string[]): string {
  const taken = new Set(existingNames.map(folderNameKey));
  let name = base;
  // With "new.", "NEW (2)" and "New (4)" taken, "New" and "New (2)" are passed over and "New (3)"
  // is returned. Each number makes a new key, so the loop ends.
  for (let number = 2; taken.has(folderNameKey(name)); number += 1) name = `${base} (${number})`;
  // A number can make the name too long: 255 characters grow to 259, and the base is returned
  // although it is taken.
  return folderNameProblem(name) ? base : name;
}
