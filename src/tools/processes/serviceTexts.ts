// The words for services that their rows and their cards share.
import type { Translate } from '#/i18n/i18n';
import type { ServiceEntry } from '#/webrtc/channels/processesAndServices';
import { startTypeI18nKey } from './processRules';

export const ACTION_LABEL = {
  start: 'procMgr.svcStart',
  stop: 'procMgr.svcStop',
  restart: 'procMgr.svcRestart',
} as const;

/**
 * A type without a text key, such as "Boot", is shown just as the host sent it.
 */
export function startTypeLabel(startType: string, t: Translate): string {
  const key = startTypeI18nKey(startType);
  return key ? t(key) : startType;
}

/**
 * An empty display name falls back to the service name too, which `??` would not do.
 */
export function serviceTitle({ name, displayName }: ServiceEntry): string {
  return displayName || name;
}
