// The pages of the web site to which the sign-in screen leads, in the language of the app.
import { SITE_URL } from '#/build/endpoints';
import { currentLanguage } from '#/i18n/i18n';
import { openLink } from '#/platform/device/links';

export function openWebPage(path: '/login' | '/terms/' | '/privacy/'): void {
  const link = `${SITE_URL}${path}?lng=${encodeURIComponent(currentLanguage())}`;
  // A device without a browser has nothing to show it in.
  openLink(link).catch(() => undefined);
}
