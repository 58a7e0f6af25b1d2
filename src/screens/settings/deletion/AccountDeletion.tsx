// Asks the service to delete the account after its period of grace, and takes that back.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { apiCancelAccountDeletion, apiGetMe, apiRequestAccountDeletion } from '#/api/account';
import { withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { formatDate } from '#/i18n/dates';
import { type TextKey, useLanguage, useTexts } from '#/i18n/i18n';
import { confirmDialog, showDialog } from '#/ui/dialogs/dialogs';
import { Field } from '#/ui/Field';
import { LinkButton } from '#/ui/LinkButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { Row } from '#/ui/Row';
import { RevealButton } from '#/ui/TextField';
import { space } from '#/ui/theme';
import { SENDS } from '../../shared/enterKey';
import { MASKED, OutcomeLine, VERBATIM } from '../../shared/Form';
import { ANSWER_LIMIT_MS } from '../../shared/useLoadedList';
import {
  type FormRequest,
  mayHaveHappened,
  refusalStatus,
  useRequest,
} from '../../shared/useRequest';

/** What an account without a password types, in every language. */
const KEYWORD = 'SUPPRIMER';

/**
 * The 401 text follows the kind of proof that was asked for: errWrongPassword with a password,
 * errWrongKeyword without. A 409 has its own text, and anything else, a failure without a status
 * included, falls to the generic one.
 */
function refusalText(error: unknown, hasPassword: boolean): TextKey {
  const status = refusalStatus(error);
  if (status === 409) return 'settings.deleteAccount.errOwnerOrg';
  if (status !== 401) return 'settings.deleteAccount.errGeneric';
  return `settings.deleteAccount.errWrong${hasPassword ? 'Password' : 'Keyword'}`;
}

/** For an answer that lacks it. */
async function readDate(): Promise<string | null> {
  // A failed read gives null and does not reject: by now the deletion has been accepted, and a
  // rejection would be told as if it had been refused.
  const account = await withTimeLimit(ANSWER_LIMIT_MS, apiGetMe).catch(() => null);
  return account?.deleteAfter ?? null;
}

type AccountDeletionProps = {
  hasPassword: boolean;
  /**
   * Null while no deletion is scheduled. The caller holds this value, and onChange is how this
   * component asks for a new one.
   */
  deleteAfter: string | null;
  onChange: (deleteAfter: string | null) => void;
  /** Only the service knows now whether the account is to be deleted. */
  onDoubt: () => void;
};

/**
 * The deleteAfter prop picks the face: with a date, one row that takes the deletion back; without,
 * a row that leads through a warning dialog to the form. One request serves both, so its busy
 * state and outcome outlive the form.
 */
export function AccountDeletion({
  hasPassword,
  deleteAfter,
  onChange,
  onDoubt,
}: AccountDeletionProps) {
  const t = useTexts();
  const locale = useLanguage();
  const until = useLifetime();
  const request = useRequest();
  const [isConfirming, setConfirming] = useState(false);
  const warning = t('settings.deleteAccount.warnTitle');
  const cancelLabel = t('settings.deleteAccount.cancelDeletion');

  const warn = async () => {
    const goesOn = await confirmDialog({
      title: warning,
      message: t('settings.deleteAccount.warnText'),
      action: t('settings.deleteAccount.label'),
      destructive: true,
      until,
    });
    if (!goesOn) return;
    // An error from an earlier attempt would otherwise still stand in the newly opened form.
    request.tell(null);
    setConfirming(true);
  };

  // Tells the caller first when the failed call may have taken effect, then throws the same error
  // on, so that run still treats it as a failure. As it returns in no case, a reply behind
  // .catch(doubt) keeps its type.
  const doubt = (error: unknown) => {
    if (mayHaveHappened(error)) onDoubt();
    throw error;
  };

  const schedule = async (typed: string) => {
    // The text goes out as typed, untrimmed. The keyword is not compared here either: the service
    // judges it, and a 401 brings the answer back.
    const proof = hasPassword ? { password: typed } : { keyword: typed };
    const reply = await apiRequestAccountDeletion({ ...proof, locale }).catch(doubt);
    // The second request is made only when the reply has no date of its own.
    const scheduledFor = reply.deleteAfter ?? (await readDate());
    if (scheduledFor) onChange(scheduledFor);
    else onDoubt();
    // The flag survives the switch to the other row, so left set it would bring the form back as
    // soon as a deletion is taken back.
    setConfirming(false);
    const date = formatDate(scheduledFor ?? '', locale);
    const message = t('settings.deleteAccount.scheduledMsg', { date });
    showDialog({ title: warning, message, until });
  };

  // No OutcomeLine stands beside the row that takes the deletion back, so its messages come in a
  // dialog. The null lets this also serve as run's failure handler, with no further text to show.
  const say = (message: TextKey) => {
    showDialog({ title: cancelLabel, message: t(message), until });
    return null;
  };
  const takeBack = async () => {
    // On a failure doubt throws, so the date stays in place and the row can be pressed again.
    await apiCancelAccountDeletion().catch(doubt);
    onChange(null);
    setConfirming(false);
    say('settings.deleteAccount.canceledMsg');
  };

  if (deleteAfter) {
    return (
      <Row
        danger
        icon="warning-outline"
        label={t('settings.deleteAccount.scheduledOn', { date: formatDate(deleteAfter, locale) })}
        sublabel={cancelLabel}
        onPress={() => request.run(takeBack, () => say('settings.deleteAccount.errGeneric'))}
      />
    );
  }
  // While the form is open the row has no press handler, so the warning cannot be raised a second
  // time over it.
  return (
    <>
      <Row
        danger
        icon="trash-outline"
        label={t('settings.deleteAccount.label')}
        onPress={isConfirming ? undefined : () => void warn()}
      />
      {isConfirming && (
        <Confirmation
          hasPassword={hasPassword}
          request={request}
          onSend={schedule}
          onCancel={() => setConfirming(false)}
        />
      )}
    </>
  );
}

type ConfirmationProps = {
  hasPassword: boolean;
  request: FormRequest;
  onSend: (typed: string) => Promise<void>;
  onCancel: () => void;
};

/**
 * The typed text lives in this component, so cancelling, which unmounts it, also forgets the
 * password.
 */
function Confirmation({ hasPassword, request, onSend, onCancel }: ConfirmationProps) {
  const t = useTexts();
  const [typed, setTyped] = useState('');
  const [isShown, setShown] = useState(false);
  const isBlank = typed.trim() === '';

  const send = () => {
    // The disabled button does not cover the keyboard's submit key, which calls send too.
    if (isBlank) return;
    request.run(
      () => onSend(typed),
      (error) => refusalText(error, hasPassword),
    );
  };
  // Shared by both fields, of which one is rendered. It is spread after MASKED or VERBATIM, so
  // where they name the same prop this one wins.
  const entry = {
    value: typed,
    onChangeText: setTyped,
    onSubmitEditing: send,
    editable: !request.busy,
    ...SENDS,
  };

  return (
    <View style={styles.block}>
      {hasPassword ? (
        <Field
          {...MASKED}
          {...entry}
          label={t('settings.deleteAccount.passwordPrompt')}
          secureTextEntry={!isShown}
          autoComplete="current-password"
          end={<RevealButton shown={isShown} onToggle={() => setShown(!isShown)} />}
        />
      ) : (
        <Field
          {...VERBATIM}
          {...entry}
          label={t('settings.deleteAccount.keywordPrompt')}
          placeholder={KEYWORD}
          autoCapitalize="characters"
        />
      )}
      <OutcomeLine outcome={request.outcome} />
      <PrimaryButton
        variant="danger"
        icon="trash-outline"
        label={t('settings.deleteAccount.confirm')}
        loading={request.busy}
        disabled={isBlank}
        onPress={send}
      />
      <LinkButton label={t('common.cancel')} disabled={request.busy} onPress={onCancel} />
    </View>
  );
}

const styles = StyleSheet.create({ block: { gap: space.sm, paddingBottom: space.xs } });
