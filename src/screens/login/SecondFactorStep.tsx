// Asks for the second factor of an account.
import { StyleSheet, Text, View } from 'react-native';
import type { SecondFactorChallenge } from '#/api/authentication';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { ErrorLine } from '#/ui/ErrorLine';
import { Hint } from '#/ui/Hint';
import { Icon } from '#/ui/Icon';
import { LinkButton } from '#/ui/LinkButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { textStartStyle } from '#/ui/rtl';
import { TextField } from '#/ui/TextField';
import { font, space, useColors } from '#/ui/theme';
import { SENDS } from '../shared/enterKey';
import { StepTitle } from './StepTitle';
import { secondFactorOffer } from './secondFactorOffer';
import type { Entry } from './useEntry';
import { useSecondFactor } from './useSecondFactor';
import { openWebPage } from './webPages';

type SecondFactorStepProps = {
  entry: Entry;
  challenge: SecondFactorChallenge;
  onBack: () => void;
};

const CODE_TEXTS = {
  app: {
    subtitle: 'login.twofa.subtitle',
    label: 'login.twofa.codeLabel',
    placeholder: 'login.twofa.codePlaceholder',
    hint: 'login.twofa.codeHint',
  },
  recovery: {
    subtitle: 'login.twofa.recoveryOnlyBody',
    label: 'login.twofa.recoveryLabel',
    placeholder: 'login.twofa.recoveryPlaceholder',
    hint: 'login.twofa.recoveryHint',
  },
} as const;

export function SecondFactorStep({ entry, challenge, onBack }: SecondFactorStepProps) {
  const t = useTexts();
  const { typed, setTyped, canVerify, handleVerify } = useSecondFactor(entry, challenge);
  const { code, securityKey } = secondFactorOffer(challenge.methods);
  const { busy } = entry;
  const texts = code && CODE_TEXTS[code];

  return (
    <View role="form" style={styles.step}>
      <StepTitle
        icon="shield-checkmark-outline"
        title={t('login.twofa.title')}
        text={t(texts ? texts.subtitle : 'login.twofa.webauthnOnlyBody')}
      />
      {texts ? (
        <View>
          <TextField
            autoFocus
            value={typed}
            onChangeText={setTyped}
            placeholder={t(texts.placeholder)}
            aria-label={t(texts.label)}
            autoComplete={code === 'app' ? 'one-time-code' : 'off'}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            editable={!busy}
            {...SENDS}
            onSubmitEditing={handleVerify}
            inputStyle={typed !== '' && styles.code}
          />
          <Hint>{t(texts.hint)}</Hint>
        </View>
      ) : (
        <SecurityKeyNotice />
      )}
      <ErrorLine text={entry.error} />
      {texts ? (
        <PrimaryButton
          label={t(busy ? 'login.twofa.verifying' : 'login.twofa.verify')}
          icon="shield-checkmark-outline"
          disabled={!canVerify}
          loading={busy}
          onPress={handleVerify}
        />
      ) : (
        <PrimaryButton
          label={t('login.twofa.webauthnOpenWeb')}
          icon="open-outline"
          loading={busy}
          onPress={() => openWebPage('/login')}
        />
      )}
      <View>
        {texts && securityKey && (
          <LinkButton
            label={t('login.twofa.webauthnOpenWeb')}
            icon="key-outline"
            disabled={busy}
            onPress={() => openWebPage('/login')}
          />
        )}
        <LinkButton
          label={t('login.twofa.back')}
          icon="arrow-back"
          disabled={busy}
          onPress={onBack}
        />
      </View>
    </View>
  );
}

function SecurityKeyNotice() {
  const t = useTexts();
  const colors = useColors();
  return (
    <Card elevated={false} style={[styles.notice, { borderColor: colors.warning }]}>
      <Icon name="key-outline" size={22} color={colors.warning} />
      <View style={styles.noticeTexts}>
        <Text style={[styles.noticeTitle, textStartStyle(), { color: colors.text }]}>
          {t('login.twofa.webauthnOnlyTitle')}
        </Text>
        <Text style={[styles.noticeText, textStartStyle(), { color: colors.subtext }]}>
          {t('login.twofa.webauthnOnlyHint')}
        </Text>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  step: { gap: space.lg },
  code: { letterSpacing: 6, fontSize: font.h2, paddingVertical: space.sm },
  notice: { flexDirection: 'row', gap: space.md, borderWidth: 1 },
  noticeTexts: { flex: 1, gap: space.xs },
  noticeTitle: { fontSize: font.body, fontWeight: '700' },
  noticeText: { fontSize: font.label, lineHeight: 20 },
});
