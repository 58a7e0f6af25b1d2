// The language in which the app starts on a device that was never told one.
import type { DeviceLocale } from '#/platform/device/DeviceLocale';

const FALLBACK = 'fr';

// Codes that devices still use for languages that have another code today.
const RENAMED: Record<string, string> = { iw: 'he', in: 'id', no: 'nb', tl: 'fil' };

const TRADITIONAL_CHINESE_REGIONS = ['TW', 'HK', 'MO'];

export function startLanguage(
  first: DeviceLocale | undefined,
  hasCatalog: (code: string) => boolean,
): string {
  if (!first?.language) return FALLBACK;
  const reported = first.language;
  const [base = reported, suffix] = reported.split('-');
  const language = RENAMED[base] ?? base;
  const region = first.region ?? suffix;
  const traditional =
    first.script === 'Hant' ||
    (first.script === null && region !== undefined && TRADITIONAL_CHINESE_REGIONS.includes(region));
  const candidates = language === 'zh' && traditional ? ['zh-TW', 'zh'] : [reported, language];
  return candidates.find(hasCatalog) ?? FALLBACK;
}
