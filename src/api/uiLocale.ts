// The interface language, as the service takes it for the mails that it sends.
import { currentLanguage } from '#/i18n/i18n';

const LOCALE_TAG = /^[a-z]{2,3}(-[a-z0-9]{2,8})?$/i;

export function currentUiLocale(): string | null {
  const language = currentLanguage().trim();
  return LOCALE_TAG.test(language) ? language : null;
}
