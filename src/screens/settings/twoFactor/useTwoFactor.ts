// The steps by which the second factor is turned on and off. Its secret and its recovery codes live in
// their step alone, and go with it.
import { useState } from 'react';
import { ApiError } from '#/api/ApiError';
import { clearSecondFactorRequired, secondFactorMessageKey } from '#/api/secondFactorSignal';
import {
  api2faDisable,
  api2faEnable,
  api2faSetup,
  api2faStatus,
  type TwoFactorSetup,
} from '#/api/twoFactor';
import type { TextKey } from '#/i18n/i18n';
import { useAccountRead } from '../../shared/useAccountRead';
import { mayHaveHappened, refusalStatus, useRequest } from '../../shared/useRequest';

type TwoFactorPhase =
  | { phase: 'idle' }
  | { phase: 'setup'; setup: TwoFactorSetup }
  | { phase: 'recovery'; codes: readonly string[] }
  | { phase: 'disabling' };

const IDLE: TwoFactorPhase = { phase: 'idle' };

function failureText(error: unknown): TextKey {
  const status = refusalStatus(error);
  if (!(error instanceof ApiError) || status === null) return 'settings.twofa.errNetwork';
  const isWrongCode = status === 400 || status === 401;
  return (
    secondFactorMessageKey(error.code) ??
    (isWrongCode ? 'settings.twofa.errInvalidCode' : 'settings.twofa.errGeneric')
  );
}

export function useTwoFactor() {
  const status = useAccountRead<boolean | null>(api2faStatus, null);
  const { busy, outcome, tell, run } = useRequest();
  const [step, setStep] = useState(IDLE);

  // Done already, by a call whose answer was lost or on another device: no code would be taken now.
  const isOvertaken = step.phase === (status.value ? 'setup' : 'disabling');
  if (isOvertaken && !busy) setStep(IDLE);

  const goTo = (next: TwoFactorPhase) => {
    tell(null);
    setStep(next);
  };
  const changeFailed = (error: unknown) => {
    if (mayHaveHappened(error)) status.reload();
    return failureText(error);
  };

  const enable = async (code: string) => {
    const codes = await api2faEnable(code);
    clearSecondFactorRequired();
    if (codes.length > 0) {
      status.amend(true);
      setStep({ phase: 'recovery', codes });
      return;
    }
    status.amend(null);
    status.reload();
    setStep(IDLE);
    tell({ error: 'settings.twofa.errGeneric' });
  };
  const disable = async (code: string) => {
    await api2faDisable(code);
    status.amend(false);
    setStep(IDLE);
  };

  return {
    /** Null until the service has said. */
    enabled: status.value,
    isUnreadable: status.hasFailed,
    readAgain: status.reload,
    step,
    busy,
    outcome,
    startSetup: () =>
      run(async () => setStep({ phase: 'setup', setup: await api2faSetup() }), failureText),
    startDisabling: () => goTo({ phase: 'disabling' }),
    enable: (code: string) => run(() => enable(code), changeFailed),
    disable: (code: string) => run(() => disable(code), changeFailed),
    leaveStep: () => goTo(IDLE),
  };
}
