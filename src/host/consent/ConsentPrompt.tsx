// Asks the phone's user whether a viewer may come in. It only counts: the host declines when time is up.
import { useRef } from 'react';
import { ScrollView, StyleSheet, type ViewInstance } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { brandTint } from '#/ui/brandTint';
import { DialogCard } from '#/ui/dialogs/DialogCard';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space, useColors } from '#/ui/theme';
import type { WaitingViewer } from '../controller/hostState';
import { BrandLine } from '../parts/BrandLine';
import { useSecondsLeft } from '../parts/useSecondsLeft';
import { Words } from '../parts/Words';

type ConsentPromptProps = { viewer: WaitingViewer; onAccept: () => void; onDecline: () => void };

export function ConsentPrompt({ viewer, onAccept, onDecline }: ConsentPromptProps) {
  const t = useTexts();
  const colors = useColors();
  const decline = useRef<ViewInstance>(null);
  const { viewerId, requesterEmail, branding, expiresAt } = viewer;
  const seconds = Math.ceil(useSecondsLeft(expiresAt));
  const tint = brandTint(branding?.colorPrimary);
  const title = t('host.consent.title');
  return (
    <DialogCard
      label={title}
      onDismiss={onDecline}
      ignoresTapBeside
      safeButton={decline}
      style={tint && { borderWidth: 1, borderColor: tint.borderColor }}
    >
      <ScrollView style={styles.scroll} contentContainerStyle={styles.texts}>
        {branding && (
          <BrandLine
            branding={branding}
            text={t('branding.consentFrom', { name: branding.name })}
            logoSize={styles.logo}
          />
        )}
        <Words kind="heading">{`🔐 ${title}`}</Words>
        <Words kind="body">{t('host.consent.body', { context: DEVICE_CTX })}</Words>
        <Words kind="title">
          {t('host.consent.requester', { id: requesterEmail || viewerId })}
        </Words>
        <Words color={colors.warning}>{t('host.consent.countdown', { seconds })}</Words>
      </ScrollView>
      <ButtonPair>
        <PrimaryButton
          ref={decline}
          variant="ghost"
          label={t('host.consent.decline')}
          onPress={onDecline}
          style={IN_PAIR}
        />
        <PrimaryButton label={t('host.consent.accept')} onPress={onAccept} style={IN_PAIR} />
      </ButtonPair>
    </DialogCard>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  texts: { gap: space.md },
  logo: { width: 96, height: 40 },
});
