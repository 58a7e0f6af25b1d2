// Takes the Windows account and its password with which the remote computer is opened.
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, type TextInputInstance, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { chosen } from '#/ui/chosen';
import { ErrorLine } from '#/ui/ErrorLine';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { textStartStyle } from '#/ui/rtl';
import { TextField } from '#/ui/TextField';
import { font, space } from '#/ui/theme';
import { useHostFacts } from '../ground/HostFacts';
import { CardText, SessionCard } from '../ground/SessionCard';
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
    <SessionCard
      icon="lock-open-outline"
      title={t('unlock.confirmTitle')}
      field={field}
      onClose={unlock.cancel}
    >
      <CardText>{t(offersAccounts ? 'unlock.confirmBodyLogon' : 'unlock.confirmBody')}</CardText>
      {offersAccounts && <Accounts onChoose={unlock.chooseAccount} />}
      {!offersAccounts && lockedUser && (
        <View style={styles.line}>
          <Icon name="person" size={18} color={sessionColors.subtext} />
          <Text style={[styles.name, textStartStyle()]}>{lockedUser.display}</Text>
        </View>
      )}
      <ErrorLine text={error && t(error)} />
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
      <ButtonPair>
        <PrimaryButton
          label={t('unlock.cancel')}
          variant="ghost"
          onPress={unlock.cancel}
          style={IN_PAIR}
        />
        <PrimaryButton
          label={t('unlock.confirm')}
          disabled={!canSend}
          onPress={unlock.send}
          style={IN_PAIR}
        />
      </ButtonPair>
    </SessionCard>
  );
}

function Accounts({ onChoose }: { onChoose: (username: string) => void }) {
  const { accounts, selectedAccount } = useHostFacts();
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
            onPress={() => onChoose(username)}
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
});
