// The languages of the interface.
type LanguageRecord = {
  code: string;
  nativeName: string;
  englishName: string;
  dir: 'ltr' | 'rtl';
};

function ltr(code: string, nativeName: string, englishName: string): LanguageRecord {
  return { code, nativeName, englishName, dir: 'ltr' };
}

function rtl(code: string, nativeName: string, englishName: string): LanguageRecord {
  return { code, nativeName, englishName, dir: 'rtl' };
}

export const LANGUAGES: readonly LanguageRecord[] = [
  ltr('fr', 'Français', 'French'),
  ltr('en', 'English', 'English'),
  ltr('es', 'Español', 'Spanish'),
  ltr('de', 'Deutsch', 'German'),
  ltr('it', 'Italiano', 'Italian'),
  ltr('pt', 'Português', 'Portuguese'),
  ltr('nl', 'Nederlands', 'Dutch'),
  ltr('pl', 'Polski', 'Polish'),
  ltr('ru', 'Русский', 'Russian'),
  ltr('uk', 'Українська', 'Ukrainian'),
  ltr('tr', 'Türkçe', 'Turkish'),
  rtl('ar', 'العربية', 'Arabic'),
  rtl('he', 'עברית', 'Hebrew'),
  rtl('fa', 'فارسی', 'Persian'),
  rtl('ur', 'اردو', 'Urdu'),
  ltr('hi', 'हिन्दी', 'Hindi'),
  ltr('bn', 'বাংলা', 'Bengali'),
  ltr('ta', 'தமிழ்', 'Tamil'),
  ltr('te', 'తెలుగు', 'Telugu'),
  ltr('zh', '简体中文', 'Chinese (Simplified)'),
  ltr('zh-TW', '繁體中文', 'Chinese (Traditional)'),
  ltr('ja', '日本語', 'Japanese'),
  ltr('ko', '한국어', 'Korean'),
  ltr('th', 'ไทย', 'Thai'),
  ltr('vi', 'Tiếng Việt', 'Vietnamese'),
  ltr('id', 'Bahasa Indonesia', 'Indonesian'),
  ltr('ms', 'Bahasa Melayu', 'Malay'),
  ltr('fil', 'Filipino', 'Filipino'),
  ltr('sw', 'Kiswahili', 'Swahili'),
  ltr('am', 'አማርኛ', 'Amharic'),
  ltr('ha', 'Hausa', 'Hausa'),
  ltr('yo', 'Yorùbá', 'Yoruba'),
  ltr('af', 'Afrikaans', 'Afrikaans'),
  ltr('el', 'Ελληνικά', 'Greek'),
  ltr('cs', 'Čeština', 'Czech'),
  ltr('sk', 'Slovenčina', 'Slovak'),
  ltr('hu', 'Magyar', 'Hungarian'),
  ltr('ro', 'Română', 'Romanian'),
  ltr('bg', 'Български', 'Bulgarian'),
  ltr('sr', 'Српски', 'Serbian'),
  ltr('hr', 'Hrvatski', 'Croatian'),
  ltr('fi', 'Suomi', 'Finnish'),
  ltr('sv', 'Svenska', 'Swedish'),
  ltr('da', 'Dansk', 'Danish'),
  ltr('nb', 'Norsk Bokmål', 'Norwegian'),
  ltr('ca', 'Català', 'Catalan'),
  ltr('eu', 'Euskara', 'Basque'),
  ltr('gl', 'Galego', 'Galician'),
  ltr('lt', 'Lietuvių', 'Lithuanian'),
  ltr('lv', 'Latviešu', 'Latvian'),
];

/** The part of a language tag before its first "-". */
export function baseLanguage(code: string): string {
  return code.split('-')[0] ?? code;
}

export function getLanguage(code: string): LanguageRecord | undefined {
  const base = baseLanguage(code);
  return (
    LANGUAGES.find((language) => language.code === code) ??
    LANGUAGES.find((language) => language.code === base)
  );
}

export function isRtl(code: string): boolean {
  return getLanguage(code)?.dir === 'rtl';
}
