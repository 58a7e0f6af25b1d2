import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { asObject } from '#/common/json';
import { setAppActive } from '../../tests/unit/appState';
import { formatDate, formatTimeOfDay } from './dates';
import { currentLanguage, setAppLanguage, translate } from './i18n';
import { getLanguage, isRtl, LANGUAGES } from './languages';
import { AVAILABLE_LANGUAGES, orderLanguagesForPicker } from './pickerOrder';
import { startLanguage } from './startLanguage';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../tests/unit/appState'));
/** Whether the app started from right to left. */
let mockLaunch: boolean | undefined;
const mockDirection = { allow: [] as boolean[], force: [] as boolean[] };
jest.mock('#/platform/window/layoutDirection', () => ({
  isLayoutRtl: () => mockLaunch ?? false,
  allowRtlLayout: (on: boolean) => mockDirection.allow.push(on),
  forceRtlLayout: (on: boolean) => mockDirection.force.push(on),
}));

const LOCALES = join(__dirname, 'locales');

function texts(group: unknown, path = ''): Map<string, string> {
  const found = new Map<string, string>();
  for (const [name, value] of Object.entries(asObject(group) ?? {})) {
    if (typeof value === 'string') found.set(path + name, value);
    else for (const [key, text] of texts(value, `${path}${name}.`)) found.set(key, text);
  }
  return found;
}

function readCatalog(file: string): Map<string, string> {
  return texts(JSON.parse(readFileSync(join(LOCALES, file), 'utf8')));
}

const placeholders = (text: string) =>
  [...text.matchAll(/\{\{(.*?)\}\}/g)].map(([mark]) => mark).sort();

const SAME_EVERYWHERE = {
  'common.appName': 'Tresolva',
  'common.publisher': 'Halvenor Solutions inc.',
  'guest.title': 'Tresolva Brisk',
  'login.twofa.codePlaceholder': '123456',
  'devices.quickSupportCodePlaceholder': 'AB3-9KF',
  'settings.byokey.keyPlaceholder': 'sk-...',
  'settings.byokey.baseUrlPlaceholder': 'https://api.openai.com/v1',
  'session.sysAltTab': 'Alt+Tab',
  'session.sysAltF4': 'Alt+F4',
};

describe('catalogs', () => {
  const files = readdirSync(LOCALES);
  const english = readCatalog('en.json');

  test('are all registered', () => {
    expect(files.map((file) => file.replace('.json', '')).sort()).toEqual(
      [...AVAILABLE_LANGUAGES].sort(),
    );
  });

  test.each(files)('%s says every text, with the same placeholders', (file) => {
    const catalog = readCatalog(file);
    expect([...catalog.keys()]).toEqual([...english.keys()]);
    const faults = [...catalog].filter(
      ([key, text]) =>
        text.trim() === '' ||
        text === key ||
        placeholders(text).join() !== placeholders(english.get(key) ?? '').join(),
    );
    expect(faults).toEqual([]);
    expect(Object.fromEntries(catalog)).toMatchObject(SAME_EVERYWHERE);
  });
});

test('a counted text stays in its language whatever plural the count takes', async () => {
  await setAppLanguage('ar');
  const shown = [0, 1, 2, 5, 11, 100].map((count) =>
    translate('devices.summary', { count, online: 2 }),
  );
  for (const text of shown) expect(text).toMatch(/\p{Script=Arabic}/u);
  await setAppLanguage('en');
  expect(translate('devices.summary', { count: 3, online: 2 })).toBe('2 online · 3 devices');
  expect(translate('devices.summary', { count: 1, online: 0 })).toBe('0 online · 1 device');
  await setAppLanguage('fr');
  expect(translate('devices.summary', { count: 0, online: 0 })).toBe('0 en ligne · 0 appareil');
});

test('a right-to-left sentence runs that way also when a Latin name begins it', async () => {
  await setAppLanguage('ur');
  expect(translate('branding.consentFrom', { name: 'Northwind' })).toMatch(/^\u200fNorthwind /);
  expect(translate('session.sysAltTab')).toBe('Alt+Tab');
  await setAppLanguage('en');
  expect(translate('branding.consentFrom', { name: 'عيادة' })).toMatch(/^عيادة /);
});

test('times follow the phone into another time zone', () => {
  const { DateTimeFormat } = Intl;
  let timeZone = 'UTC';
  const spy = jest
    .spyOn(Intl, 'DateTimeFormat')
    .mockImplementation((locale, parts) => new DateTimeFormat(locale, { timeZone, ...parts }));
  const time = () => formatTimeOfDay('2026-12-15T12:00:00Z', 'nl');
  expect(time()).toBe('12:00');
  setAppActive(false);
  timeZone = 'Asia/Tokyo';
  setAppActive(true);
  expect(time()).toBe('21:00');
  spy.mockRestore();
  setAppActive(false);
});

test('Serbian dates are in the letters of the Serbian texts', () => {
  expect(formatDate('2026-12-15T12:00:00Z', 'sr')).toContain('decembar');
});

test('the tablet context picks the tablet text, and falls back to the plain one', async () => {
  await setAppLanguage('en');
  expect(translate('session.clipboard.empty', { context: 'tablet' })).toBe(
    "The tablet's clipboard is empty",
  );
  expect(translate('session.clipboard.empty')).toBe("The phone's clipboard is empty");
  expect(translate('common.cancel', { context: 'tablet' })).toBe('Cancel');
});

test('what is laid out from right to left stays so until the stored language is known', async () => {
  mockLaunch = true;
  mockDirection.force.length = 0;
  await jest.isolateModulesAsync(async () => {
    const { currentLanguage: first } = await import('./i18n');
    expect(first()).toBe('en');
  });
  mockLaunch = undefined;
  expect(mockDirection.force).toEqual([]);
});

test('the device is told a direction only when it changes', async () => {
  await setAppLanguage('fr');
  mockDirection.allow.length = 0;
  mockDirection.force.length = 0;
  expect(await setAppLanguage('ar')).toBe(true);
  expect(await setAppLanguage('he')).toBe(true);
  expect(await setAppLanguage('en')).toBe(false);
  expect(mockDirection).toEqual({ allow: [true, false], force: [true, false] });
  expect(currentLanguage()).toBe('en');
});

test.each([
  [{ language: 'en', script: null, region: 'GB' }, 'en'],
  [{ language: 'zh', script: null, region: 'TW' }, 'zh-TW'],
  [{ language: 'zh', script: 'Hant', region: 'HK' }, 'zh-TW'],
  [{ language: 'zh-TW', script: null, region: null }, 'zh-TW'],
  [{ language: 'zh', script: 'Hans', region: 'TW' }, 'zh'],
  [{ language: 'zh', script: null, region: null }, 'zh'],
  [{ language: 'iw', script: null, region: 'IL' }, 'he'],
  [{ language: 'mt', script: null, region: 'MT' }, 'fr'],
  [{ language: null, script: null, region: null }, 'fr'],
  [undefined, 'fr'],
])('a device set to %j starts in %s', (locale, expected) => {
  expect(
    startLanguage(locale, (code) => LANGUAGES.some((language) => language.code === code)),
  ).toBe(expected);
});

test('languages are found with and without their region, and pickers list them in order', () => {
  expect(isRtl('ar-EG')).toBe(true);
  expect(getLanguage('pt-BR')?.englishName).toBe('Portuguese');
  expect(getLanguage('xx')).toBeUndefined();
  const codes = LANGUAGES.map((language) => language.code).reverse();
  expect(
    orderLanguagesForPicker(codes, (code) => getLanguage(code)?.englishName ?? code).join(),
  ).toBe(
    'fr,en,af,am,ar,eu,bn,bg,ca,zh,zh-TW,hr,cs,da,nl,fil,fi,gl,de,el,ha,he,hi,hu,id,it,ja,ko,lv,lt,ms,nb,fa,pl,pt,ro,ru,sr,sk,es,sw,sv,ta,te,th,tr,uk,ur,vi,yo',
  );
});
