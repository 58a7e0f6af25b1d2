// The technician's part of a client station: locked, being unlocked, or open for a while.
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, translate, useTexts } from '#/i18n/i18n';
import { StationError, unenrollClientStation } from '#/station/enrollment';
import {
  endTechnicianSession,
  getLastTechnicianEndReason,
  subscribeTechnicianSession,
  type TechnicianEndReason,
  useTechnicianSession,
} from '#/station/technicianSession';
import { confirmDialog, showDialog } from '#/ui/dialogs/dialogs';
import { Icon } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { FormCard, Paragraph } from '../shared/Form';
import { useRequest } from '../shared/useRequest';
import { UnlockForm } from './UnlockForm';

/** Whoever ended a session themselves needs no word of it. */
const END_HINTS: Partial<Record<TechnicianEndReason, TextKey>> = {
  expired: 'clientStation.endedExpired',
  background: 'clientStation.endedBackground',
  revoked: 'clientStation.endedRevoked',
};

export function TechnicianCard({ onOpenDevices }: { onOpenDevices: () => void }) {
  const t = useTexts();
  const session = useTechnicianSession();
  const endReason = useSyncExternalStore(subscribeTechnicianSession, getLastTechnicianEndReason);
  const [isUnlocking, setUnlocking] = useState(false);
  // It outlasts the form; the secrets don't.
  const [email, setEmail] = useState('');

  if (session) return <RunningSession email={session.email} onOpenDevices={onOpenDevices} />;
  if (isUnlocking) {
    return (
      <UnlockForm email={email} onEmailChange={setEmail} onClose={() => setUnlocking(false)} />
    );
  }
  const hint = endReason && END_HINTS[endReason];
  return (
    <FormCard>
      {hint && <Paragraph>{t(hint)}</Paragraph>}
      <PrimaryButton
        variant="ghost"
        icon="key-outline"
        label={t('clientStation.showDevices')}
        onPress={() => setUnlocking(true)}
      />
    </FormCard>
  );
}

function RunningSession({ email, onOpenDevices }: { email: string; onOpenDevices: () => void }) {
  const t = useTexts();
  const colors = useColors();
  const until = useLifetime();
  const { busy, run } = useRequest();

  const confirmUnenroll = async () => {
    const action = translate('clientStation.unenroll');
    const confirmed = await confirmDialog({
      title: translate('clientStation.unenrollConfirmTitle'),
      message: translate('clientStation.unenrollConfirmBody'),
      action,
      destructive: true,
      until,
    });
    if (!confirmed) return;
    run(unenrollClientStation, (error) => {
      const isOffline = error instanceof StationError && error.code === 'NETWORK';
      const message = translate(
        isOffline ? 'clientStation.errNetwork' : 'clientStation.errGeneric',
      );
      showDialog({ title: action, message, until });
      return null;
    });
  };

  return (
    <FormCard>
      <View style={styles.who}>
        <Icon name="person-circle-outline" size={24} color={colors.accent} />
        <Text numberOfLines={1} style={[styles.email, textStartStyle(), { color: colors.text }]}>
          {email}
        </Text>
      </View>
      <PrimaryButton
        icon="desktop-outline"
        label={t('clientStation.openDevices')}
        onPress={onOpenDevices}
      />
      <PrimaryButton
        variant="ghost"
        icon="lock-closed-outline"
        label={t('clientStation.endSession')}
        onPress={() => endTechnicianSession('ended')}
      />
      <PrimaryButton
        variant="danger"
        icon="trash-outline"
        label={t('clientStation.unenroll')}
        loading={busy}
        onPress={() => void confirmUnenroll()}
      />
    </FormCard>
  );
}

const styles = StyleSheet.create({
  who: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  email: { flex: 1, fontSize: font.body, fontWeight: '600' },
});
