// Asks the phone's user whether a viewer may come in. It only counts: the host declines when time is up.
// Whoever keeps asking keeps it on the screen, so the way to stop sharing lies in it too.
import { useRef, useState } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { brandTint } from '#/ui/brandTint';
import { DialogCard } from '#/ui/dialogs/DialogCard';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space, useColors } from '#/ui/theme';
import { useHasBeenSeen } from '#/ui/useHasBeenSeen';
import type { WaitingViewer } from '../ground/hostState';
import { BrandLine } from '../parts/BrandLine';
import { ReadingText, useCardShape } from '../parts/readingCard';
import { useSecondsLeft } from '../parts/useSecondsLeft';
import { Words } from '../parts/Words';

type ConsentPromptProps = {
  viewer: WaitingViewer;
  onAccept: () => void;
  onDecline: () => void;
  onStop: () => void;
};

/** Mount it anew for each request. */
export function ConsentPrompt({ viewer, onAccept, onDecline, onStop }: ConsentPromptProps) {
  const t = useTexts();
  const colors = useColors();
  const { isWide, shape } = useCardShape();
  const decline = useRef<ViewInstance>(null);
  const isSeen = useHasBeenSeen();
  const [text, setText] = useState({ isWide, first: 0, height: 0 });
  // An organisation's name comes late. The card is in the middle, and its buttons stay under the finger.
  const raised = isWide ? 0 : (text.height - text.first) / 2;
  const { viewerId, requesterEmail, branding, expiresAt } = viewer;
  const seconds = Math.ceil(useSecondsLeft(expiresAt));
  const tint = brandTint(branding?.colorPrimary);
  const title = t('host.consent.title');
  const answer = isWide ? styles.ownRow : IN_PAIR;
  return (
    <DialogCard
      label={title}
      onDismiss={onDecline}
      ignoresTapBeside
      safeButton={decline}
      style={[
        shape,
        isWide ? styles.sideBySide : styles.tall,
        { transform: [{ translateY: -raised }] },
        tint && { borderWidth: 1, borderColor: tint.borderColor },
      ]}
    >
      <View
        onLayout={({ nativeEvent: { layout } }) => {
          const { height } = layout;
          const isTurned = text.isWide !== isWide || text.first === 0;
          setText({ isWide, first: isTurned ? height : text.first, height });
        }}
        style={isWide ? styles.beside : styles.above}
      >
        <ReadingText>
          {/* Read out at once, for there is little time. */}
          <View accessible style={styles.texts}>
            <Words kind="heading">{`🔐\u00A0${title}`}</Words>
            <Words kind="title">
              {t('host.consent.requester', { id: requesterEmail || viewerId })}
            </Words>
            {branding && (
              <BrandLine branding={branding} says="branding.consentFrom" logoSize={styles.logo} />
            )}
            <Words kind="body">{t('host.consent.body', { context: DEVICE_CTX })}</Words>
          </View>
          {/* Not there, where it would be read out at every second. */}
          <Words color={colors.warning}>{t('host.consent.countdown', { seconds })}</Words>
        </ReadingText>
      </View>
      <View style={isWide && styles.answers}>
        <ButtonPair>
          <PrimaryButton
            ref={decline}
            variant="ghost"
            label={t('host.consent.decline')}
            onPress={onDecline}
            style={answer}
          />
          <PrimaryButton
            label={t('host.consent.accept')}
            disabled={!isSeen}
            onPress={onAccept}
            style={answer}
          />
          {/* Rows fill from below. Whoever has answered a hundred of these presses without looking. */}
          <PrimaryButton
            variant="danger"
            label={t('host.stopBtn')}
            onPress={onStop}
            style={styles.ownRow}
          />
        </ButtonPair>
      </View>
    </DialogCard>
  );
}

const styles = StyleSheet.create({
  texts: { gap: space.sm },
  logo: { width: 96, height: 40 },
  tall: { maxHeight: '100%' },
  above: { flexShrink: 1 },
  // There the height is what is dear.
  sideBySide: { flexDirection: 'row' },
  beside: { flex: 1 },
  answers: { width: '38%', justifyContent: 'center' },
  ownRow: { width: '100%' },
});
