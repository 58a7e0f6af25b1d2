// The app's one translation engine. Loading this module sets it up: catalogs, starting language and
// writing direction.
import '#/platform/device/pluralRules';
import i18next from 'i18next';
import { initReactI18next, useTranslation } from 'react-i18next';
import { Epoch } from '#/common/Epoch';
import { deviceLocales } from '#/platform/device/locales';
import { allowRtlLayout, forceRtlLayout, isLayoutRtl } from '#/platform/window/layoutDirection';
import { CATALOG_CODES, type Catalog, catalogAtHand, fetchCatalog } from './catalogs';
import { type DirectionState, decideRtl, markRightToLeft } from './direction';
import { getLanguage, isRtl } from './languages';
import { orderLanguagesForPicker } from './pickerOrder';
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

export const AVAILABLE_LANGUAGES: readonly string[] = orderLanguagesForPicker(
  CATALOG_CODES,
  (code) => getLanguage(code)?.englishName ?? code,
);

function deviceLanguage(): string {
  try {
    return startLanguage(deviceLocales()[0], (code) => code in resources);
  } catch {
    return FALLBACK_LANGUAGE;
  }
}

export const i18n = i18next.createInstance();
void i18n.use(initReactI18next).init({
  resources,
  lng: deviceLanguage(),
  fallbackLng: FALLBACK_LANGUAGE,
  supportedLngs: AVAILABLE_LANGUAGES,
  nonExplicitSupportedLngs: true,
  interpolation: { escapeValue: false },
  initAsync: false,
  react: { useSuspense: false },
});

const launch = isLayoutRtl();
const direction: DirectionState = { pending: launch, native: launch };

/** The language whose texts show. */
export function currentLanguage(): string {
  return i18n.resolvedLanguage ?? i18n.language ?? FALLBACK_LANGUAGE;
}

/** Asks the device for the direction of a language; true when only a restart will show it. */
function applyRtl(code: string): boolean {
  const decision = decideRtl(direction, isRtl(code));
  if (decision.apply) {
    direction.pending = decision.pending;
    allowRtlLayout(decision.pending);
    forceRtlLayout(decision.pending);
  }
  return decision.restartNeeded;
}

applyRtl(i18n.language);

export function restartNeededNow(): boolean {
  return decideRtl(direction, isRtl(i18n.language)).restartNeeded;
}

const choices = new Epoch();

/** Gives whether only a restart will show the language's direction. Fails, and changes nothing, when
 * its texts can't be had. */
export async function setAppLanguage(code: string): Promise<boolean> {
  const isLatest = choices.begin();
  await fetchCatalog(code);
  if (!isLatest()) throw new Error('SUPERSEDED');
  await i18n.changeLanguage(code);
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

const inItsDirection = (text: string) => (isRtl(currentLanguage()) ? markRightToLeft(text) : text);

/** A text in the current language, for code outside the screens. */
export const translate: Translate = (key, values) => inItsDirection(i18n.t(key, values ?? {}));

/** The lookup of texts for screens, which are drawn again when the language changes. */
export function useTexts(): Translate {
  const { t } = useTranslation(undefined, { i18n });
  return (key, values) => inItsDirection(t(key, values ?? {}));
}
