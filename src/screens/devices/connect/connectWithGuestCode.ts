// Connects to a phone without an account by the code that its user reads out.
import { failureText } from '#/api/failureText';
import { verifyGuestCode } from '#/api/guests';
import { translate } from '#/i18n/i18n';
import type { SessionOpener } from './SessionOpener';

type Typed = { hostId: string; code: string; toolsOnly: boolean };

export async function connectWithGuestCode(
  opener: SessionOpener,
  { hostId, code, toolsOnly }: Typed,
): Promise<void> {
  const answer = await opener.check(() => verifyGuestCode(hostId, code));
  if (!answer) return;
  if ('error' in answer) {
    const refusal = (msg: string) => translate('devices.errGuestVerify', { msg });
    opener.refuse('guest', failureText(answer.error, refusal));
  } else if (!answer.reply) {
    opener.refuse('guest', translate('devices.errInvalidGuestCode'));
  } else {
    opener.change({ guestCode: '' });
    opener.open({ hostId, toolsOnly, token: { kind: 'guest', value: answer.reply.guestToken } });
  }
}
