// The names under which Android lists the app's accessibility service and its keyboard. The screens
// quote them in the system's language, whatever the app speaks, so that the user finds them.
import { APP_DISPLAY_NAME } from '#/build/edition';
import {
  type DeviceLocale,
  isTraditionalChinese,
  presentLanguageCode,
} from '#/platform/device/DeviceLocale';
import { deviceLocales } from '#/platform/device/locales';
import table from './serviceLabelTable.json';

type LabelLang = keyof typeof table;
type LabelKey = keyof (typeof table)['en'];

const DEFAULT_LABEL_LANG = 'en';

const isLabelLang = (code: string): code is LabelLang => Object.hasOwn(table, code);

export function androidLabelLang(locale: DeviceLocale | null): LabelLang {
  if (!locale?.language) return DEFAULT_LABEL_LANG;
  const language = presentLanguageCode(locale.language.toLowerCase());
  if (language === 'zh') return isTraditionalChinese(locale) ? 'zh-TW' : 'zh';
  if (language === 'sr') return locale.script === 'Latn' ? 'sr-Latn' : 'sr';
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
