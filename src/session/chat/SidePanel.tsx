// A panel that stands beside the picture and leaves it in use.
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { named } from '#/ui/named';
import { textStartStyle } from '#/ui/rtl';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { font, space } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { useBackButton } from '#/ui/useBackButton';
import { sessionColors } from '../ground/sessionTheme';

/**
 * In points. ChatPlace uses this panel from a window width of 960 on, so the picture keeps at
 * least 620.
 */
const WIDTH = 340;

type SidePanelProps = {
  title: string;
  icon: IconName;
  closeLabel: string;
  onClose: () => void;
  diagName: string;
  /** Tells whether something in the panel has the keyboard. */
  onFocusChange: (isInside: boolean) => void;
  children: ReactNode;
};

/**
 * It has no prop for being visible: ChatPlace mounts it while the chat is open in a wide window
 * and unmounts it otherwise. The hooks below therefore hold for as long as the panel is on screen.
 */
export function SidePanel({
  title,
  icon,
  closeLabel,
  onClose,
  diagName,
  onFocusChange,
  children,
}: SidePanelProps) {
  const insets = useSafeAreaInsets();
  const topInset = useTopInset();
  useSecondTapShield(true);
  // Gets the same onClose as the button in the header, so both ways out also give the keys back
  // before the chat closes.
  useBackButton(onClose);
  // Used twice below, as padding and as the inset told to KeyboardSafeView. Change both together,
  // or the view reckons with a space that is not there.
  const bottom = insets.bottom + space.md;
  return (
    <KeyboardSafeView
      role="complementary"
      {...named(title)}
      bottomInset={bottom}
      diagName={diagName}
      onFocus={() => onFocusChange(true)}
      onBlur={() => onFocusChange(false)}
      style={[styles.panel, { paddingTop: topInset, paddingBottom: bottom }]}
    >
      <View style={styles.header}>
        <Icon name={icon} size={20} color={sessionColors.accent} />
        <Text role="heading" numberOfLines={1} style={[styles.title, textStartStyle()]}>
          {title}
        </Text>
        <IconButton name="close" accessibilityLabel={closeLabel} onPress={onClose} />
      </View>
      {children}
    </KeyboardSafeView>
  );
}

/**
 * The border is on the start side, where the picture is. The title takes what width is left, which
 * keeps the close button at the end however long the title is.
 */
const styles = StyleSheet.create({
  panel: {
    width: WIDTH,
    backgroundColor: sessionColors.sheet,
    borderStartWidth: StyleSheet.hairlineWidth,
    borderStartColor: sessionColors.border,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingStart: space.lg,
    paddingEnd: space.sm,
    paddingVertical: space.sm,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: sessionColors.border,
  },
  title: { flex: 1, color: sessionColors.text, fontSize: font.title, fontWeight: '700' },
});
