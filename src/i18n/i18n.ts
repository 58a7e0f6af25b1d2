// The app's one translation engine. Loading this module chooses the starting language; a catalog is read
// when a text is first asked for.
import '#/platform/device/pluralRules';
import i18next from 'i18next';
import { useSyncExternalStore } from 'react';
import { Epoch } from '#/common/Epoch';
import { deviceLocales } from '#/platform/device/locales';
import { allowRtlLayout, forceRtlLayout, isLayoutRtl } from '#/platform/window/layoutDirection';
import { CATALOG_CODES, type Catalog, catalogAtHand, fetchCatalog } from './catalogs';
import { type DirectionState, decideRtl, markRightToLeft } from './direction';
import { isRtl } from './languages';
import { withEveryPlural } from './plurals';
import { startLanguage } from './startLanguage';

const FALLBACK_LANGUAGE = 'fr';

type Resource = { translation: ReturnType<typeof withEveryPlural> };

const resources: Record<string, Resource> = {};
for (const code of CATALOG_CODES) {
  let resource: Resource | undefined;
  Object.defineProperty(resources, code, {
    enumerable: true,
    get: () => {
      const catalog = !resource && catalogAtHand(code);
      if (catalog) resource = { translation: withEveryPlural(catalog, code) };
      return resource;
    },
  });
}

function deviceLanguage(): string {
  try {
    return startLanguage(deviceLocales()[0], (code) => code in resources);
  } catch {
    return FALLBACK_LANGUAGE;
  }
}

/** The language of a device on which none was chosen. */
export const DEVICE_LANGUAGE = deviceLanguage();

let wanted = DEVICE_LANGUAGE;
const i18n = i18next.createInstance();

/** Set up at its first use: where a language is stored by then, the device's is never read. */
function engine(): typeof i18n {
  if (i18n.isInitialized) return i18n;
  void i18n.init({
    resources,
    lng: wanted,
    fallbackLng: FALLBACK_LANGUAGE,
    supportedLngs: CATALOG_CODES,
    nonExplicitSupportedLngs: true,
    interpolation: { escapeValue: false },
    initAsync: false,
  });
  return i18n;
}

const launch = isLayoutRtl();
const direction: DirectionState = { pending: launch, native: launch };

/** The language whose texts show. */
export function currentLanguage(): string {
  return engine().resolvedLanguage ?? wanted;
}

function onLanguageChange(listener: () => void): () => void {
  i18n.on('languageChanged', listener);
  return () => i18n.off('languageChanged', listener);
}

/** The current language, for components that are to be drawn again when it changes. */
export function useLanguage(): string {
  return useSyncExternalStore(onLanguageChange, currentLanguage);
}

/** Asks the device for the direction of a language; true when only a restart will show it. Android may
 * turn what shows at once, so nobody asks before the stored language is known. */
function applyRtl(code: string): boolean {
  const decision = decideRtl(direction, isRtl(code));
  if (decision.apply) {
    direction.pending = decision.pending;
    allowRtlLayout(decision.pending);
    forceRtlLayout(decision.pending);
  }
  return decision.restartNeeded;
}

export function restartNeededNow(): boolean {
  return decideRtl(direction, isRtl(wanted)).restartNeeded;
}

const choices = new Epoch();

/** Gives whether only a restart will show the language's direction. Fails, and changes nothing, when
 * its texts can't be had. */
export async function setAppLanguage(code: string): Promise<boolean> {
  const isLatest = choices.begin();
  await fetchCatalog(code);
  if (!isLatest()) throw new Error('SUPERSEDED');
  wanted = code;
  await engine().changeLanguage(code);
  return applyRtl(code);
}

type Paths<Texts, Prefix extends string = ''> = {
  [Key in keyof Texts & string]: Texts[Key] extends string
    ? `${Prefix}${Key}`
    : Paths<Texts[Key], `${Prefix}${Key}.`>;
}[keyof Texts & string];

type Stem<Key extends string> = Key extends `${infer Plain}_${'one' | 'other' | 'tablet'}`
  ? Plain
  : Key;

/** The path of a text in the catalogs; counted texts go by their plain name. */
export type TextKey = Paths<Catalog> | Stem<Paths<Catalog>>;

export type TextValues = {
  count?: number;
  context?: string | undefined;
  [placeholder: string]: string | number | undefined;
};

export type Translate = (key: TextKey, values?: TextValues) => string;

function textIn(language: string, key: TextKey, values?: TextValues): string {
  const text = engine().t(key, { ...values, lng: language });
  return isRtl(language) ? markRightToLeft(text) : text;
}

/** A text in the current language, for code outside the screens. */
export const translate: Translate = (key, values) => textIn(currentLanguage(), key, values);

/** The lookup of texts for screens, which are drawn again when the language changes. */
export function useTexts(): Translate {
  const language = useLanguage();
  return (key, values) => textIn(language, key, values);
}
