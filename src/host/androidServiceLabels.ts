// The names under which Android lists the app's accessibility service and its keyboard. The screens
// quote them in the system's language, whatever the app speaks, so that the user finds them.
import { APP_DISPLAY_NAME } from '#/build/edition';
import type { DeviceLocale } from '#/platform/device/DeviceLocale';
import { deviceLocales } from '#/platform/device/locales';
import table from './serviceLabelTable.json';

type LabelLang = keyof typeof table;
type LabelKey = keyof (typeof table)['en'];

const DEFAULT_LABEL_LANG = 'en';
const OLD_CODES: Record<string, string> = { iw: 'he', in: 'id', no: 'nb', tl: 'fil' };
const TRADITIONAL_REGIONS = ['TW', 'HK', 'MO'];

const isLabelLang = (code: string): code is LabelLang => Object.hasOwn(table, code);

export function androidLabelLang(locale: DeviceLocale | null): LabelLang {
  const code = locale?.language?.toLowerCase() ?? '';
  const language = OLD_CODES[code] ?? code;
  const script = locale?.script;
  if (language === 'zh') {
    const region = locale?.region?.toUpperCase() ?? '';
    return (script ? script === 'Hant' : TRADITIONAL_REGIONS.includes(region)) ? 'zh-TW' : 'zh';
  }
  if (language === 'sr') return script === 'Latn' ? 'sr-Latn' : 'sr';
  return isLabelLang(language) ? language : DEFAULT_LABEL_LANG;
}

export function androidLabel(key: LabelKey, locale: DeviceLocale | null): string {
  return table[androidLabelLang(locale)][key].replaceAll('{app}', APP_DISPLAY_NAME);
}

function systemLocale(): DeviceLocale | null {
  try {
    return deviceLocales()[0] ?? null;
  } catch {
    return null;
  }
}

export function accessibilityServiceLabel(): string {
  return androidLabel('remote_control_accessibility_label', systemLocale());
}

export function remoteKeyboardLabel(): string {
  return androidLabel('remote_control_ime_label', systemLocale());
}
