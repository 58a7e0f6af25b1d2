/*
 * Lays out the buttons in a set of variants and states: plain, ghost and danger, with icons,
 * disabled and loading, then a link button and a line of icon buttons. The component keeps no
 * state and each press goes to the same empty handler, so trying a button here changes nothing,
 * whatever its label says.
 */
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '../IconButton';
import { LinkButton } from '../LinkButton';
import { PrimaryButton } from '../PrimaryButton';
import { space } from '../theme';
import { Samples } from './Samples';

/**
 * The buttons labelled for logging in, removing and saving all get this, so no real action hangs
 * on them.
 */
function nothing() {}

/**
 * The disabled and loading states sit in pairs on one line, which also shows whether a spinner or
 * a dimmed look changes a button's size beside its neighbour. Not every variant is shown in both
 * states: ghost appears loading, danger appears disabled.
 */
export function ButtonSamples() {
  const t = useTexts();
  return (
    <Samples of="Buttons">
      <PrimaryButton label={t('login.submit')} icon="log-in-outline" onPress={nothing} />
      <PrimaryButton label={t('common.cancel')} variant="ghost" onPress={nothing} />
      <PrimaryButton
        label={t('devices.remove')}
        icon="trash-outline"
        variant="danger"
        onPress={nothing}
      />
      <View style={styles.line}>
        <PrimaryButton label={t('common.save')} disabled onPress={nothing} style={styles.half} />
        <PrimaryButton label={t('common.save')} loading onPress={nothing} style={styles.half} />
      </View>
      <View style={styles.line}>
        <PrimaryButton
          label={t('common.save')}
          variant="ghost"
          loading
          onPress={nothing}
          style={styles.half}
        />
        <PrimaryButton
          label={t('common.save')}
          variant="danger"
          disabled
          onPress={nothing}
          style={styles.half}
        />
      </View>
      <LinkButton label={t('login.magicLink')} icon="sparkles-outline" onPress={nothing} />
      <View style={[styles.line, styles.icons]}>
        <IconButton name="chevron-back" accessibilityLabel={t('common.back')} onPress={nothing} />
        <IconButton name="close" accessibilityLabel={t('common.close')} onPress={nothing} />
        <IconButton
          name="refresh"
          tinted
          accessibilityLabel={t('common.refresh')}
          onPress={nothing}
        />
        <IconButton
          name="settings-outline"
          disabled
          accessibilityLabel={t('settings.title')}
          onPress={nothing}
        />
      </View>
    </Samples>
  );
}

/**
 * `half` gives both buttons of a line an equal share of its width, however long their labels are
 * in the chosen language.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', gap: space.md },
  icons: { justifyContent: 'center' },
  half: { flex: 1 },
});
