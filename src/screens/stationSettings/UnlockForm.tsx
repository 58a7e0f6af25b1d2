// Where a technician proves who they are, on a device that belongs to somebody else.
import { useRef, useState } from 'react';
import type { TextInputInstance } from 'react-native';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { useTechnicianPresence } from '#/station/technicianSession';
import { type StepUpCode, StepUpError, unlockTechnician } from '#/station/technicianUnlock';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { TextField } from '#/ui/TextField';
import { MOVES_ON, SENDS } from '../shared/enterKey';
import { FormCard, OutcomeLine, Paragraph, VERBATIM } from '../shared/Form';
import { type Outcome, useRequest } from '../shared/useRequest';

const USUAL_LOCK_MINUTES = 15;

const ERROR_KEYS: Record<StepUpCode, TextKey> = {
  INVALID_CREDENTIALS: 'clientStation.errInvalidCredentials',
  SECOND_FACTOR_REQUIRED: 'clientStation.errSecondFactorRequired',
  NOT_STATION_OWNER: 'clientStation.errNotOwner',
  NO_PASSWORD_SET: 'clientStation.errNoPassword',
  NOT_A_CLIENT_STATION: 'clientStation.errNotStation',
  LOCKED: 'clientStation.errLocked',
  ACCOUNT_LOCKED: 'clientStation.errAccountLocked',
  RATE_LIMITED: 'clientStation.errRateLimited',
  NETWORK: 'clientStation.errNetwork',
  UNKNOWN: 'clientStation.errUnknown',
};

/** The customer's device is not to offer to remember any of it. */
const UNREMEMBERED = { ...VERBATIM, autoComplete: 'off', importantForAutofill: 'no' } as const;

function unlockFailure(error: unknown): Outcome {
  if (!(error instanceof StepUpError)) return { error: ERROR_KEYS.UNKNOWN };
  const minutes = error.retryAfterMinutes ?? USUAL_LOCK_MINUTES;
  return { error: ERROR_KEYS[error.code], values: { minutes } };
}

type UnlockFormProps = {
  email: string;
  onEmailChange: (email: string) => void;
  /** Cancelled, left behind, or unlocked. */
  onClose: () => void;
};

export function UnlockForm({ email, onEmailChange, onClose }: UnlockFormProps) {
  const t = useTexts();
  const [password, setPassword] = useState('');
  const [code, setCode] = useState('');
  const passwordField = useRef<TextInputInstance>(null);
  const codeField = useRef<TextInputInstance>(null);
  const { busy, outcome, run } = useRequest();
  const until = useLifetime();
  // Its secrets must not wait for the next person who holds the device.
  const stay = useTechnicianPresence(onClose);
  const typing = (keep: (text: string) => void) => (text: string) => {
    stay();
    keep(text);
  };
  const canUnlock = email.trim() !== '';

  const submitUnlock = () => {
    if (!canUnlock) return;
    stay();
    run(async () => {
      // Another form may be open by now.
      if (await unlockTechnician(email, password, code, until)) onClose();
    }, unlockFailure);
  };

  return (
    <FormCard>
      <Paragraph>{t('clientStation.showDevicesSub')}</Paragraph>
      <TextField
        {...UNREMEMBERED}
        {...MOVES_ON}
        placeholder={t('clientStation.emailLabel')}
        inputMode="email"
        value={email}
        onChangeText={typing(onEmailChange)}
        onSubmitEditing={() => passwordField.current?.focus()}
        editable={!busy}
      />
      <TextField
        {...UNREMEMBERED}
        {...MOVES_ON}
        ref={passwordField}
        placeholder={t('clientStation.passwordLabel')}
        secureTextEntry
        value={password}
        onChangeText={typing(setPassword)}
        onSubmitEditing={() => codeField.current?.focus()}
        editable={!busy}
      />
      <TextField
        {...UNREMEMBERED}
        {...SENDS}
        ref={codeField}
        placeholder={t('clientStation.totpLabel')}
        value={code}
        onChangeText={typing(setCode)}
        onSubmitEditing={submitUnlock}
        editable={!busy}
      />
      <OutcomeLine outcome={outcome} />
      <ButtonPair>
        <PrimaryButton
          variant="ghost"
          label={t('common.cancel')}
          disabled={busy}
          onPress={onClose}
          style={IN_PAIR}
        />
        <PrimaryButton
          icon="lock-open-outline"
          label={t('clientStation.unlockSubmit')}
          loading={busy}
          disabled={!canUnlock}
          onPress={submitUnlock}
          style={IN_PAIR}
        />
      </ButtonPair>
    </FormCard>
  );
}
