// A sheet that slides up over the screen, with a title and a way out. The back button, a tap beside
// it and its close button all close it; the soft keyboard lifts its content.
import { createContext, type ReactNode, useContext, useState } from 'react';
import { type DimensionValue, Pressable, StyleSheet, Text, View } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { Backdrop } from './Backdrop';
import { FaultBarrier } from './FaultBarrier';
import { Icon, type IconName } from './Icon';
import { IconButton } from './IconButton';
import { KeyboardSafeView } from './keyboard/KeyboardSafeView';
import { LinkButton } from './LinkButton';
import { ModalLayer } from './ModalLayer';
import { Notice } from './Notice';
import { CONTENT_WIDTH } from './pageColumn';
import { textStartStyle, titleTrackingStyle } from './rtl';
import { SlideUp } from './SlideUp';
import { SKIPPED_BY_TAB } from './skippedByTab';
import { font, radius, shadow, space, useColors } from './theme';
import { useSheetBottomInset } from './useSheetBottomInset';

/** What the headers of all sheets inside it show besides their own: word of something that they cover. */
export const HeaderSign = createContext<ReactNode>(null);

type BottomSheetProps = {
  visible: boolean;
  title: string;
  subtitle?: string;
  icon?: IconName;
  onClose: () => void;
  closeLabel?: string;
  /** For a sheet that must not go by a slip of the finger. */
  ignoresTapBeside?: boolean;
  /** Beside the title where both fit, else in a row below it. */
  tabs?: ReactNode;
  /** Buttons of the header, before the one that closes. */
  actions?: ReactNode;
  /** With it the sheet is as wide as the screen, but for this much on either side. */
  sideInset?: number;
  /** The share of the screen's height that it takes; without one, what it needs, up to `maxHeight`. */
  height?: DimensionValue;
  maxHeight?: DimensionValue;
  /** Logs the keyboard's measurements under this name. */
  diagName?: string;
  onKeyboardOpenChange?: (open: boolean) => void;
  children: ReactNode;
};

export function BottomSheet({
  visible,
  title,
  subtitle,
  icon,
  onClose,
  closeLabel,
  ignoresTapBeside = false,
  tabs,
  actions,
  sideInset,
  height,
  maxHeight = '75%',
  children,
  ...keyboard
}: BottomSheetProps) {
  const t = useTexts();
  const colors = useColors();
  const inset = useSheetBottomInset(styles.sheet);
  const tracking = titleTrackingStyle(useLanguage());
  const sign = useContext(HeaderSign);
  return (
    <ModalLayer visible={visible} label={title} onRequestClose={onClose}>
      {ignoresTapBeside ? <Backdrop /> : <Backdrop onPress={onClose} />}
      <View pointerEvents="box-none" style={[styles.frame, { paddingHorizontal: sideInset }]}>
        {!ignoresTapBeside && (
          <Pressable
            role="button"
            aria-label={t('common.cancel')}
            {...SKIPPED_BY_TAB}
            onPress={onClose}
            style={styles.above}
          />
        )}
        <SlideUp
          style={[
            styles.slide,
            sideInset === undefined && styles.narrow,
            height ? { height } : { maxHeight },
          ]}
        >
          <KeyboardSafeView
            {...keyboard}
            bottomInset={inset.bottom}
            style={[
              styles.sheet,
              height !== undefined && styles.filled,
              { backgroundColor: colors.cardElevated, borderColor: colors.border },
              inset.style,
            ]}
          >
            <View
              style={[
                styles.header,
                tabs !== undefined && styles.withTabs,
                height === '100%' && styles.tight,
                { borderBottomColor: colors.border },
              ]}
            >
              <View style={styles.heading}>
                <View style={styles.named}>
                  {icon && <Icon name={icon} size={22} color={colors.accent} />}
                  <View style={styles.titles}>
                    <Text
                      role="heading"
                      style={[styles.title, textStartStyle(), tracking, { color: colors.text }]}
                    >
                      {title}
                    </Text>
                    {subtitle ? (
                      <Text style={[styles.subtitle, textStartStyle(), { color: colors.subtext }]}>
                        {subtitle}
                      </Text>
                    ) : null}
                  </View>
                </View>
                {tabs}
              </View>
              <View style={styles.actions}>
                {sign}
                {actions}
                <IconButton
                  name="close"
                  accessibilityLabel={closeLabel ?? t('common.cancel')}
                  onPress={onClose}
                />
              </View>
            </View>
            <Content>{children}</Content>
          </KeyboardSafeView>
        </SlideUp>
      </View>
    </ModalLayer>
  );
}

/** What throws while it is drawn leaves the screen below as it is. */
function Content({ children }: { children: ReactNode }) {
  const t = useTexts();
  const [hasFault, setFault] = useState(false);
  if (!hasFault) return <FaultBarrier onFault={() => setFault(true)}>{children}</FaultBarrier>;
  return (
    <Notice tone="error" text={t('clientStation.errGeneric')}>
      <LinkButton label={t('common.retry')} onPress={() => setFault(false)} />
    </Notice>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  above: { flex: 1, alignSelf: 'stretch' },
  slide: { width: '100%' },
  narrow: { maxWidth: CONTENT_WIDTH },
  filled: { flexGrow: 1 },
  sheet: {
    flexShrink: 1,
    borderTopStartRadius: radius.xl,
    borderTopEndRadius: radius.xl,
    borderWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: 0,
    paddingBottom: space.lg,
    ...shadow(3),
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingStart: space.xl,
    paddingEnd: space.md,
    paddingVertical: space.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  // Only a sheet that is short of room takes the whole height.
  tight: { paddingVertical: 2 },
  actions: { flexDirection: 'row', gap: space.xs },
  // The close button stays beside the title.
  withTabs: { alignItems: 'flex-start' },
  heading: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: space.md,
  },
  named: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
  },
  titles: { flexGrow: 1, flexShrink: 1, gap: 2 },
  title: { fontSize: font.h2, fontWeight: '700' },
  subtitle: { fontSize: font.label },
});
