// Takes the Windows account and its password with which the remote computer is opened.
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, type TextInputInstance, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { textStartStyle } from '#/ui/rtl';
import { TextField } from '#/ui/TextField';
import { font, space } from '#/ui/theme';
import { DialogButtons } from '../ground/DialogButtons';
import { DialogCard, DialogText } from '../ground/DialogCard';
import { useHostFacts } from '../ground/HostFacts';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import type { Unlock } from './useUnlock';

export function UnlockDialog({ unlock }: { unlock: Unlock }) {
  return unlock.isOpen ? <OpenUnlockDialog unlock={unlock} /> : null;
}

function OpenUnlockDialog({ unlock }: { unlock: Unlock }) {
  const t = useTexts();
  const { accounts, lockedUser } = useHostFacts();
  const [isShown, setShown] = useState(false);
  const field = useRef<TextInputInstance>(null);
  const { error, password, canSend } = unlock;
  const offersAccounts = accounts.length > 0;
  return (
    <DialogCard
      icon="lock-open-outline"
      title={t('unlock.confirmTitle')}
      field={field}
      onClose={unlock.cancel}
    >
      <DialogText>
        {t(offersAccounts ? 'unlock.confirmBodyLogon' : 'unlock.confirmBody')}
      </DialogText>
      {offersAccounts && <Accounts />}
      {!offersAccounts && lockedUser && (
        <View style={styles.line}>
          <Icon name="person" size={18} color={sessionColors.subtext} />
          <Text style={[styles.name, textStartStyle()]}>{lockedUser.display}</Text>
        </View>
      )}
      {error && (
        <View role="alert" style={styles.line}>
          <Icon name="alert-circle" size={18} color={sessionColors.dangerText} />
          <Text style={[styles.error, textStartStyle()]}>{t(error)}</Text>
        </View>
      )}
      <TextField
        ref={field}
        autoFocus
        // The native part keeps every password manager away from fields of this name.
        nativeID="remote-secret-send"
        value={password}
        onChangeText={unlock.setPassword}
        placeholder={t('unlock.passwordPlaceholder')}
        secureTextEntry={!isShown}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        spellCheck={false}
        importantForAutofill="no"
        returnKeyType="send"
        onSubmitEditing={unlock.send}
        end={
          <IconButton
            name={isShown ? 'eye-off-outline' : 'eye-outline'}
            accessibilityLabel={t(isShown ? 'unlock.hidePassword' : 'unlock.showPassword')}
            onPress={() => setShown(!isShown)}
          />
        }
      />
      <DialogButtons
        cancel={t('unlock.cancel')}
        onCancel={unlock.cancel}
        action={t('unlock.confirm')}
        onAction={unlock.send}
        disabled={!canSend}
      />
    </DialogCard>
  );
}

function Accounts() {
  const { accounts, selectedAccount, selectAccount } = useHostFacts();
  return (
    <View style={styles.accounts}>
      {accounts.map(({ username, display }) => {
        const isSelected = username === selectedAccount;
        return (
          <Pressable
            key={username}
            role="button"
            aria-label={display}
            {...chosen(isSelected)}
            onPress={() => selectAccount(username)}
            style={[styles.account, isSelected && styles.selected]}
          >
            <Icon
              name={isSelected ? 'checkmark-circle' : 'person-outline'}
              size={18}
              color={isSelected ? sessionColors.text : sessionColors.subtext}
            />
            <Text numberOfLines={1} style={[styles.name, textStartStyle()]}>
              {display}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  accounts: { gap: space.xs + 2 },
  account: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.raised,
  },
  selected: { backgroundColor: sessionColors.accentSoft },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  name: { flex: 1, color: sessionColors.text, fontSize: font.body },
  error: { flex: 1, color: sessionColors.dangerText, fontSize: font.label, lineHeight: 19 },
});
