// What a screen says when the service couldn't be asked. A status that it answered goes into the screen's
// own sentence. All else is the line's failure, from the libraries' English to a Wi-Fi's login page in
// the answer's place.
import { translate } from '#/i18n/i18n';

const STATUS = /^HTTP \d+$/;

export function failureText(error: unknown, refusal?: (status: string) => string): string {
  const message = error instanceof Error ? error.message : '';
  return refusal && STATUS.test(message) ? refusal(message) : translate('errors.network');
}
