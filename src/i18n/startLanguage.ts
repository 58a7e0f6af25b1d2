// The language in which the app starts on a device that was never told one.
import {
  type DeviceLocale,
  isTraditionalChinese,
  presentLanguageCode,
} from '#/platform/device/DeviceLocale';

const FALLBACK = 'fr';

export function startLanguage(
  first: DeviceLocale | undefined,
  hasCatalog: (code: string) => boolean,
): string {
  if (!first?.language) return FALLBACK;
  const reported = first.language;
  const [base = reported, suffix = null] = reported.split('-');
  const language = presentLanguageCode(base);
  const { script, region } = first;
  const isTraditional =
    language === 'zh' && isTraditionalChinese({ script, region: region ?? suffix });
  const candidates = isTraditional ? ['zh-TW', 'zh'] : [reported, language];
  return candidates.find(hasCatalog) ?? FALLBACK;
}
