// What stands in the picture's place when the session is for the tools alone.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { font, space } from '#/ui/theme';
import { sessionColors } from '../ground/sessionTheme';

/**
 * Needs no props and touches neither client nor viewport, as there is no picture to place.
 */
export function ToolsOnlyNotice() {
  const t = useTexts();
  return (
    <View style={styles.notice}>
      <Text role="heading" style={styles.title}>
        {t('session.toolsOnly.title')}
      </Text>
      <Text style={styles.body}>{t('session.toolsOnly.body')}</Text>
    </View>
  );
}

/**
 * The notice grows with flex instead of lying absolutely over its parent as the displays do, so it
 * gets only the room its siblings leave.
 */
const styles = StyleSheet.create({
  notice: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.sm,
    padding: space.xxl,
  },
  title: {
    color: sessionColors.text,
    fontSize: font.title,
    fontWeight: '700',
    textAlign: 'center',
  },
  body: { color: sessionColors.subtext, fontSize: font.body, textAlign: 'center' },
});
