// The user's preferences and a few remembered values: one record, and how its stored text is read.
import { asObject, parseJson } from '#/common/json';

export type PhysicalKeyboardLayout = 'auto' | 'fr-CA' | 'fr-FR' | 'es-ES' | 'de-DE' | 'pt-BR';

export type AppSettings = {
  dragMode: 'cursor' | 'drag';
  audioEnabled: boolean;
  theme: 'dark' | 'system';
  cursorSensitivity: number;
  scrollSensitivity: 'slow' | 'normal' | 'fast';
  lockOrientation: boolean;
  immersive: boolean;
  videoFit: 'contain' | 'cover';
  keyboardInputMode: 'direct' | 'suggestions';
  autoAccept: boolean;
  imeAutoSwitch: boolean;
  av1CodecEnabled: boolean;
  physicalKeyboardLayout: PhysicalKeyboardLayout;
  physicalKeyboardLayoutPrompted: boolean;
  captureHintDismissed: boolean;
  audioDefaultMigrated: boolean;
  /** For whom `autoAccept` was set. */
  autoAcceptOwner?: string;
  language?: string;
  lastHostId?: string;
  lastHostName?: string;
  /** Who reached it. */
  lastHostOwner?: string;
  hostName?: string;
  lastUpdateCheckAt?: number;
  dismissedUpdateVersion?: string;
};

export const DEFAULT_SETTINGS: Readonly<AppSettings> = {
  dragMode: 'cursor',
  audioEnabled: true,
  theme: 'dark',
  cursorSensitivity: 1,
  scrollSensitivity: 'normal',
  lockOrientation: false,
  immersive: true,
  videoFit: 'contain',
  keyboardInputMode: 'direct',
  autoAccept: false,
  imeAutoSwitch: true,
  av1CodecEnabled: false,
  physicalKeyboardLayout: 'auto',
  physicalKeyboardLayoutPrompted: false,
  captureHintDismissed: false,
  audioDefaultMigrated: true,
};

const OPTIONAL_TYPES = {
  autoAcceptOwner: 'string',
  language: 'string',
  lastHostId: 'string',
  lastHostName: 'string',
  lastHostOwner: 'string',
  hostName: 'string',
  lastUpdateCheckAt: 'number',
  dismissedUpdateVersion: 'string',
} as const;

// Servers were a setting once. They no longer are, so records that still name some lose them.
const RETIRED_FIELDS = ['customApiUrl', 'customSignalingUrl'];

/** Reads a stored record; `outdated` when what is stored should be replaced at once. */
export function parseSettings(text: string | null): { settings: AppSettings; outdated: boolean } {
  const record = asObject(parseJson(text ?? ''));
  if (!record) return { settings: { ...DEFAULT_SETTINGS }, outdated: false };

  const stored = { ...record };
  const outdated = RETIRED_FIELDS.some((field) => field in stored);
  for (const field of RETIRED_FIELDS) delete stored[field];
  for (const [field, value] of Object.entries(DEFAULT_SETTINGS)) {
    if (typeof stored[field] !== typeof value) delete stored[field];
  }
  for (const [field, type] of Object.entries(OPTIONAL_TYPES)) {
    if (typeof stored[field] !== type) delete stored[field];
  }
  const settings: AppSettings = { ...DEFAULT_SETTINGS, ...stored };
  if (stored.audioDefaultMigrated !== true) {
    settings.audioEnabled = true;
    settings.audioDefaultMigrated = true;
  }
  if (settings.keyboardInputMode !== 'suggestions') settings.keyboardInputMode = 'direct';
  return { settings, outdated };
}
