// Why a remote screen could not be blacked out: the host's codes and the texts that explain them.
import type { BlackScreenError } from './hidMessages';

/** The text's key in the catalogs' "session" section. */
export function blackScreenUnavailableKey(error: BlackScreenError | undefined) {
  switch (error) {
    case 'unsupported':
      return 'blackScreenUnavailableUnsupported';
    case 'denied':
      return 'blackScreenUnavailableDenied';
    default:
      return 'blackScreenUnavailable';
  }
}

/** What a phone host reports when it could not mask its screen. */
export function mobileHostBlackScreenError(privacyModuleAvailable: boolean): BlackScreenError {
  return privacyModuleAvailable ? 'denied' : 'unsupported';
}
