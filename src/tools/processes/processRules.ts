// How a computer's processes and services are listed, and what may be done to them.
import type { TextKey } from '#/i18n/i18n';
import {
  type ProcessEntry,
  SERVICE_STARTUP_MODES,
  type ServiceAction,
  type ServiceEntry,
  type ServiceStartupMode,
} from '#/webrtc/channels/processesAndServices';

/** How long a change shows as under way when the host doesn't confirm it. */
const ATTENTE_STARTUP_MAX_MS = 130_000;

type PendingStartupChange = { startup: ServiceStartupMode; depuisMs: number };

/** What the host has not yet answered about a service. */
export type PendingChange = PendingStartupChange | { action: ServiceAction; depuisMs: number };

/** Whether an answer to this request is about the change. An error doesn't say which service it means. */
export function isAnswered(change: PendingChange, request: string): boolean {
  return request === ('startup' in change ? 'svc_startup' : 'svc');
}

export type StartupContext = {
  startupEditable: boolean;
  viewOnly: boolean;
  hostIsAndroid: boolean;
};

export function sortProcesses(
  list: readonly ProcessEntry[],
  by: 'name' | 'cpu' | 'mem',
  ascending: boolean,
): ProcessEntry[] {
  const { compare } = new Intl.Collator();
  const direction = ascending ? 1 : -1;
  return [...list].sort(
    (a, b) => direction * (by === 'name' ? compare(a.name, b.name) : a[by] - b[by]),
  );
}

export function filterProcesses(list: ProcessEntry[], query: string): ProcessEntry[] {
  return query ? list.filter(({ name }) => contains(name, query)) : list;
}

export function filterServices(list: ServiceEntry[], query: string): ServiceEntry[] {
  if (!query) return list;
  return list.filter(
    ({ name, displayName }) => contains(name, query) || contains(displayName, query),
  );
}

function contains(text: string, query: string): boolean {
  return text.toLowerCase().includes(query.toLowerCase());
}

/** A start type without a text of its own shows as it came. */
export function startTypeI18nKey(startType: string): TextKey | undefined {
  switch (startType) {
    case 'Automatic':
      return 'procMgr.startAuto';
    case 'Manual':
      return 'procMgr.startManual';
    case 'Disabled':
      return 'procMgr.startDisabled';
    case 'Unknown':
      return 'procMgr.startUnknown';
    default:
      return undefined;
  }
}

export function startupModeFromStartType(startType: string): ServiceStartupMode | undefined {
  return SERVICE_STARTUP_MODES.find((mode) => startTypeFromStartupMode(mode) === startType);
}

export function startTypeFromStartupMode(mode: ServiceStartupMode) {
  switch (mode) {
    case 'automatic':
      return 'Automatic';
    case 'manual':
      return 'Manual';
    case 'disabled':
      return 'Disabled';
  }
}

export function isServiceActionLocked(service: ServiceEntry, action: ServiceAction): boolean {
  if (action === 'stop') return service.stopLocked === true;
  return action === 'restart' && service.restartLocked === true;
}

/** The startup types to offer for a service: all, or none. */
export function startupChoices(
  service: ServiceEntry,
  context: StartupContext,
): readonly ServiceStartupMode[] {
  const isKnown = startupModeFromStartType(service.startType) !== undefined;
  return canEditStartup(context) && !service.startLocked && isKnown ? SERVICE_STARTUP_MODES : [];
}

export function showsStartupLock(service: ServiceEntry, context: StartupContext): boolean {
  return canEditStartup(context) && service.startLocked === true;
}

function canEditStartup({ startupEditable, viewOnly, hostIsAndroid }: StartupContext): boolean {
  return startupEditable && !viewOnly && !hostIsAndroid;
}

/** The changes, by service name, that still wait for the host at this time. */
export function startupAttentesRestantes(
  pending: Record<string, PendingChange>,
  now: number,
  maxMs = ATTENTE_STARTUP_MAX_MS,
): Record<string, PendingChange> {
  return Object.fromEntries(
    Object.entries(pending).filter(([, { depuisMs }]) => now - depuisMs < maxMs),
  );
}

/** A size as the lists show it, in units of a thousand. */
export function formatBytes(bytes: number): string {
  if (bytes >= 1e9) return `${(bytes / 1e9).toFixed(1)} GB`;
  if (bytes >= 1e6) return `${(bytes / 1e6).toFixed(0)} MB`;
  if (bytes >= 1e3) return `${(bytes / 1e3).toFixed(0)} KB`;
  return `${bytes} B`;
}
