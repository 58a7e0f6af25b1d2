// The tools and colours to draw with, above the bottom bar.
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { Icon, type IconName } from '#/ui/Icon';
import { space } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { ANNOTATION_COLORS, type AnnotationTool } from './DrawingPen';

const TOOLS: readonly [tool: AnnotationTool, label: TextKey, icon: IconName][] = [
  ['arrow', 'annotations.tools.arrow', 'arrow-forward'],
  ['circle', 'annotations.tools.circle', 'ellipse-outline'],
  ['freehand', 'annotations.tools.freehand', 'pencil'],
  ['laser', 'annotations.tools.laser', 'radio-button-on'],
];

/** From this width on everything fits in one row. */
const ONE_ROW = 520;

type AnnotationToolsProps = {
  tool: AnnotationTool;
  color: string;
  onTool: (tool: AnnotationTool) => void;
  onColor: (color: string) => void;
  onClear: () => void;
  onExit: () => void;
};

export function AnnotationTools({
  tool,
  color,
  onTool,
  onColor,
  onClear,
  onExit,
}: AnnotationToolsProps) {
  useBackButton(onExit);
  const t = useTexts();
  const { bars } = useSession();
  const isOneRow = useWindowDimensions().width >= ONE_ROW;

  const colors = (
    <View style={styles.row}>
      {ANNOTATION_COLORS.map((each) => (
        <Pressable
          key={each}
          role="button"
          aria-label={t('annotations.color')}
          {...chosen(each === color)}
          onPress={() => onColor(each)}
          style={styles.button}
        >
          <View style={[styles.ring, each === color && styles.chosenRing]}>
            <View style={[styles.swatch, { backgroundColor: each }]} />
          </View>
        </Pressable>
      ))}
    </View>
  );
  return (
    <View pointerEvents="box-none" style={[styles.place, { bottom: bars.bottom + space.sm }]}>
      <View role="toolbar" aria-label={t('annotations.toggle')} style={styles.bar}>
        {!isOneRow && colors}
        <View style={styles.row}>
          {TOOLS.map(([each, label, icon]) => (
            <ToolButton
              key={each}
              label={t(label)}
              icon={icon}
              selected={each === tool}
              onPress={() => onTool(each)}
            />
          ))}
          {isOneRow && (
            <>
              <View style={styles.divider} />
              {colors}
            </>
          )}
          <View style={styles.divider} />
          <ToolButton label={t('annotations.clear')} icon="trash-outline" onPress={onClear} />
          <View style={styles.divider} />
          <ToolButton label={t('common.close')} icon="checkmark" onPress={onExit} />
        </View>
      </View>
    </View>
  );
}

type ToolButtonProps = {
  label: string;
  icon: IconName;
  selected?: boolean;
  onPress: () => void;
};

function ToolButton({ label, icon, selected = false, onPress }: ToolButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...chosen(selected)}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        selected && styles.chosen,
        pressed && { opacity: 0.6 },
      ]}
    >
      <Icon name={icon} size={20} color={selected ? sessionColors.onAccent : sessionColors.text} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', start: 0, end: 0, alignItems: 'center' },
  bar: {
    alignItems: 'center',
    padding: space.xs,
    borderRadius: sessionRadius.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.bar,
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.button,
  },
  chosen: { backgroundColor: sessionColors.accent },
  ring: { padding: 2, borderRadius: 999, borderWidth: 2, borderColor: 'transparent' },
  chosenRing: { borderColor: '#ffffff' },
  swatch: { width: 20, height: 20, borderRadius: 10 },
  divider: {
    width: 1,
    height: 24,
    // On a phone on its side, figures stand close to both ends.
    marginHorizontal: 2,
    backgroundColor: sessionColors.border,
  },
});
