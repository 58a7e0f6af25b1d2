/*
 * Shows a segmented choice with its hint, a card of rows and a flat card with plain text. The
 * segmented control works, but its value lives in this component alone; the rows that can be
 * pressed do nothing.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Card } from '../Card';
import { Hint } from '../Hint';
import { Row } from '../Row';
import { textStartStyle } from '../rtl';
import { Segmented } from '../Segmented';
import { font, space, useColors } from '../theme';
import { Samples } from './Samples';

/**
 * The rows differ on purpose in what they are given: one has an icon, a sublabel and a press
 * handler, one has text at its end, one has no icon and no handler, and one is marked as
 * dangerous. `first` goes to the topmost row alone.
 */
export function ChoiceSamples() {
  const t = useTexts();
  const colors = useColors();
  // Must match one of the option values below. It is not read from or written to the app's
  // settings.
  const [speed, setSpeed] = useState('normal');
  return (
    <Samples of="Cards and choices">
      <Segmented
        options={[
          { value: 'slow', label: t('settings.scrollSensSlow') },
          { value: 'normal', label: t('settings.scrollSensNormal') },
          { value: 'fast', label: t('settings.scrollSensFast') },
        ]}
        value={speed}
        onChange={setSpeed}
      />
      <Hint>{t('settings.scrollSensHint')}</Hint>
      <Card padded={false} style={styles.rows}>
        <Row
          first
          icon="language-outline"
          label={t('settings.language')}
          sublabel="English"
          onPress={() => undefined}
        />
        <Row
          icon="information-circle-outline"
          label={t('settings.versionLabel')}
          right={<Text style={{ fontSize: font.label, color: colors.subtext }}>1.0.0</Text>}
        />
        <Row label={t('settings.immersive')} sublabel={t('settings.immersiveSub')} />
        <Row danger icon="log-out-outline" label={t('settings.logout')} onPress={() => undefined} />
      </Card>
      <Card elevated={false}>
        <Text style={[textStartStyle(), { fontSize: font.body, color: colors.text }]}>
          {t('common.publisher')}
        </Text>
      </Card>
    </Samples>
  );
}

/**
 * The card of rows turns its own padding off with `padded={false}` and takes these distances
 * instead.
 */
const styles = StyleSheet.create({
  rows: { paddingHorizontal: space.lg, paddingVertical: space.xs },
});
