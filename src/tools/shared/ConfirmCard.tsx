// The question before every change on the remote computer. It names what will be changed; a tap beside
// it, or the back button, says no.
import { type ReactNode, useRef } from 'react';
import { ScrollView, StyleSheet, View, type ViewInstance } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { DialogCard } from '#/ui/dialogs/DialogCard';
import { Icon, type IconName } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, space } from '#/ui/theme';
import { useTone } from '#/ui/tones';
import { Label } from './Label';

type ConfirmCardProps = {
  title: string;
  /**
   * Colours the icon and chooses the action's button: 'error' gives the danger variant, 'warning'
   * the primary one painted in deep amber, 'accent' the primary one as it is.
   */
  tone: 'accent' | 'warning' | 'error';
  icon?: IconName;
  cancel: string;
  /**
   * Called by the cancel button and by the card's own dismissal alike, so both must be able to end
   * the question in the same way.
   */
  onCancel: () => void;
  action: string;
  onAction: () => void;
  /**
   * Holds back the action alone; cancelling stays possible.
   */
  disabled?: boolean;
  children?: ReactNode;
};

/** White letters stand out on it, which they don't on the amber of texts. */
const DEEP_AMBER = '#b45309';

/**
 * Keeps no state of its own: neither button closes the card, so the caller has to stop rendering
 * it from `onCancel` and `onAction`. The children stand between the title and the buttons.
 */
export function ConfirmCard({
  title,
  tone,
  icon = 'alert-circle-outline',
  cancel,
  onCancel,
  action,
  onAction,
  disabled = false,
  children,
}: ConfirmCardProps) {
  const { color } = useTone(tone);
  // Attached to the cancel button and handed to the dialog as its safe button. Moving it to the
  // action would make the risky answer the one that the dialog treats as safe.
  const safeButton = useRef<ViewInstance>(null);
  return (
    <DialogCard label={title} onDismiss={onCancel} safeButton={safeButton}>
      <ScrollView style={styles.question} contentContainerStyle={styles.spaced}>
        <View style={styles.heading}>
          <Icon name={icon} size={24} color={color} />
          <Label role="heading" style={styles.title}>
            {title}
          </Label>
        </View>
        {children}
      </ScrollView>
      <ButtonPair>
        <PrimaryButton
          ref={safeButton}
          label={cancel}
          variant="ghost"
          onPress={onCancel}
          style={IN_PAIR}
        />
        <PrimaryButton
          label={action}
          variant={tone === 'error' ? 'danger' : 'primary'}
          disabled={disabled}
          onPress={onAction}
          style={[IN_PAIR, tone === 'warning' && { backgroundColor: DEEP_AMBER }]}
        />
      </ButtonPair>
    </DialogCard>
  );
}

/** What the viewer should know before saying yes. */
export function WarningLine({ text }: { text: TextKey }) {
  // Takes a key rather than a finished text, and translates it here.
  const t = useTexts();
  const { color } = useTone('warning');
  return (
    <View style={styles.warning}>
      <Icon name="alert-circle-outline" size={16} color={color} />
      <Label kind="detail" tone="warning" style={styles.filling}>
        {t(text)}
      </Label>
    </View>
  );
}

/**
 * `question` may shrink but not grow: a long question scrolls inside the card while the buttons,
 * which stand outside the scroll view, stay in reach. A short one takes no more height than it
 * needs.
 */
const styles = StyleSheet.create({
  warning: { flexDirection: 'row', gap: space.xs + 2 },
  filling: { flex: 1 },
  question: { flexGrow: 0, flexShrink: 1 },
  spaced: { gap: space.sm + 2 },
  heading: { flexDirection: 'row', gap: space.md },
  title: { flex: 1, fontSize: font.title + 1, lineHeight: 25, fontWeight: '700' },
});
