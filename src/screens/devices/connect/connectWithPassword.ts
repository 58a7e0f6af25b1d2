// Connects to a machine that nobody attends by its password. The owner of somebody else's machine
// hears of it, so the user is asked first.
import { failureText } from '#/api/failureText';
import { translate } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { resolveHostLabel } from '../machineNames';
import type { SessionOpener } from './SessionOpener';
import { UnattendedThirdPartyError, verifyUnattendedPassword } from './unattendedAccess';

type Typed = { hostId: string; password: string; toolsOnly: boolean };

export async function connectWithPassword(opener: SessionOpener, typed: Typed): Promise<void> {
  if ((await attempt(opener, typed, false)) !== 'third-party') return;
  const undisturbed = opener.watch();
  const goesOn = await confirmDialog({
    title: translate('devices.thirdPartyTitle'),
    message: translate('devices.thirdPartyBody'),
    action: translate('devices.thirdPartyContinue'),
    until: opener.life,
  });
  if (goesOn && undisturbed()) await attempt(opener, typed, true);
}

async function attempt(
  opener: SessionOpener,
  { hostId, password, toolsOnly }: Typed,
  acknowledged: boolean,
): Promise<'done' | 'failed' | 'third-party'> {
  const answer = await opener.check(() =>
    verifyUnattendedPassword(hostId, password, { acknowledged }),
  );
  if (!answer) return 'failed';
  if ('error' in answer) {
    const { error } = answer;
    if (error instanceof UnattendedThirdPartyError && !acknowledged) return 'third-party';
    const refusal = (msg: string) => translate('devices.errUnattendedVerify', { msg });
    const isAskedTwice = error instanceof UnattendedThirdPartyError;
    opener.refuse(
      'unattended',
      isAskedTwice ? refusal(error.message) : failureText(error, refusal),
    );
    return 'failed';
  }
  if (!answer.reply) {
    opener.refuse('unattended', translate('devices.errInvalidUnattended'));
    return 'failed';
  }
  opener.change({ password: '', passwordShown: false });
  opener.open({
    hostId,
    hostName: resolveHostLabel(opener.around.machines, hostId),
    toolsOnly,
    token: { kind: 'unattended', value: answer.reply.unattendedToken },
  });
  return 'done';
}
