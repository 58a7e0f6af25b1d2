// Asks the phone's user whether a viewer may come in. It only counts: the host declines when time is up.
import { useRef } from 'react';
import { ScrollView, StyleSheet, View, type ViewInstance } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { brandTint } from '#/ui/brandTint';
import { ModalLayer } from '#/ui/ModalLayer';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { radius, shadow, space, useColors } from '#/ui/theme';
import type { WaitingViewer } from '../controller/hostState';
import { BrandLine } from '../parts/BrandLine';
import { useSecondsLeft } from '../parts/useSecondsLeft';
import { Words } from '../parts/Words';

type ConsentPromptProps = { viewer: WaitingViewer; onAccept: () => void; onDecline: () => void };

export function ConsentPrompt({ viewer, onAccept, onDecline }: ConsentPromptProps) {
  const t = useTexts();
  const colors = useColors();
  const { top, bottom } = useSafeAreaInsets();
  const decline = useRef<ViewInstance>(null);
  const { viewerId, requesterEmail, branding, expiresAt } = viewer;
  const seconds = Math.ceil(useSecondsLeft(expiresAt));
  const borderColor = brandTint(branding?.colorPrimary)?.borderColor ?? colors.border;
  const title = t('host.consent.title');
  return (
    <ModalLayer visible label={title} onRequestClose={onDecline} firstFocus={decline}>
      <View
        style={[styles.frame, { paddingTop: top + space.lg, paddingBottom: bottom + space.lg }]}
      >
        <View style={[styles.card, { backgroundColor: colors.cardElevated, borderColor }]}>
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
          <View style={styles.buttons}>
            <PrimaryButton
              ref={decline}
              variant="ghost"
              label={t('host.consent.decline')}
              onPress={onDecline}
              style={styles.half}
            />
            <PrimaryButton
              label={t('host.consent.accept')}
              onPress={onAccept}
              style={styles.half}
            />
          </View>
        </View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.xl,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
  card: {
    width: '100%',
    maxWidth: 400,
    flexShrink: 1,
    gap: space.xl,
    padding: space.xl,
    borderRadius: radius.xl,
    borderWidth: 1,
    ...shadow(3),
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  texts: { gap: space.md },
  logo: { width: 96, height: 40 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm + 2 },
  // An answer too long for its half takes a line of its own.
  half: { flexGrow: 1, minWidth: '45%', maxWidth: '100%' },
});
