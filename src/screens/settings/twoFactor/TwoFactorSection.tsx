// The second sign-in factor: whether it is on, and the way to change that.
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { useColors } from '#/ui/theme';
import { FormCard, OutcomeLine, Paragraph } from '../../shared/Form';
import { Section } from '../../shared/Section';
import { CodeEntry } from './CodeEntry';
import { RecoveryCodes, SetupKey } from './Secrets';
import { useTwoFactor } from './useTwoFactor';

/**
 * The state lives in `useTwoFactor`; this draws what the phase calls for. Turning the factor on
 * leads from idle through setup to recovery and back, turning it off from idle through disabling.
 * The outcome line stands below whichever phase is drawn.
 */
export function TwoFactorSection() {
  const t = useTexts();
  const colors = useColors();
  const factor = useTwoFactor();
  // `enabled` is null as long as the status is not known. Then the card shows that it is loading,
  // or a way to retry, and the idle part with its buttons stays away, so that neither on nor off
  // is claimed without an answer.
  const { enabled, step, busy } = factor;
  // Shared by both code entries. They stand in different places of the tree, so a code typed for
  // turning the factor on does not turn up when turning it off. Cancelling calls the same
  // `leaveStep` as being done with the recovery codes.
  const entry = { busy, onCancel: factor.leaveStep };
  // A new phase puts other buttons where the last ones were, and the second tap of a double tap
  // could land on them. The phase is passed so that the shield notices the change.
  useSecondTapShield(step.phase);
  // A recovery code is accepted for turning the factor off but not for turning it on, where the
  // code has to come from the app that was just set up.
  return (
    <Section label={t('settings.twofa.sectionLabel')}>
      <FormCard title={t('settings.twofa.title')}>
        <Paragraph>{t('settings.twofa.description')}</Paragraph>
        {enabled === null &&
          (factor.isUnreadable ? (
            <LoadErrorBanner text={t('settings.twofa.errGeneric')} onRetry={factor.readAgain} />
          ) : (
            <Paragraph>{t('settings.twofa.loading')}</Paragraph>
          ))}

        {step.phase === 'idle' && enabled !== null && (
          <>
            <Paragraph color={colors.text}>
              {t('settings.twofa.statusLabel')}:{' '}
              <Text style={[styles.status, enabled && { color: colors.success }]}>
                {t(enabled ? 'settings.twofa.statusOn' : 'settings.twofa.statusOff')}
              </Text>
            </Paragraph>
            {enabled ? (
              <PrimaryButton
                variant="danger"
                label={t('settings.twofa.disable')}
                disabled={busy}
                onPress={factor.startDisabling}
              />
            ) : (
              <PrimaryButton
                label={t(busy ? 'settings.twofa.starting' : 'settings.twofa.enable')}
                loading={busy}
                onPress={factor.startSetup}
              />
            )}
          </>
        )}

        {step.phase === 'setup' && (
          <>
            <SetupKey setup={step.setup} />
            <CodeEntry
              {...entry}
              action={t(busy ? 'settings.twofa.enabling' : 'settings.twofa.confirmEnable')}
              onConfirm={factor.enable}
            />
          </>
        )}

        {step.phase === 'recovery' && (
          <RecoveryCodes codes={step.codes} onDone={factor.leaveStep} />
        )}

        {step.phase === 'disabling' && (
          <>
            <Paragraph color={colors.text}>{t('settings.twofa.disableIntro')}</Paragraph>
            <CodeEntry
              {...entry}
              variant="danger"
              orRecoveryCode
              action={t(busy ? 'settings.twofa.disabling' : 'settings.twofa.confirmDisable')}
              onConfirm={factor.disable}
            />
          </>
        )}

        <OutcomeLine outcome={factor.outcome} />
      </FormCard>
    </Section>
  );
}

const styles = StyleSheet.create({ status: { fontWeight: '700' } });
