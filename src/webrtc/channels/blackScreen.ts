// Why a remote screen could not be blacked out: the host's codes and the texts that explain them.
import type { TextKey } from '#/i18n/i18n';
import type { BlackScreenError } from './hidMessages';

export function blackScreenUnavailableKey(error: BlackScreenError | undefined): TextKey {
  switch (error) {
    case 'unsupported':
      return 'session.blackScreenUnavailableUnsupported';
    case 'denied':
      return 'session.blackScreenUnavailableDenied';
    default:
      return 'session.blackScreenUnavailable';
  }
}

/** What a phone host reports when it could not mask its screen. */
export function mobileHostBlackScreenError(privacyModuleAvailable: boolean): BlackScreenError {
  return privacyModuleAvailable ? 'denied' : 'unsupported';
}
