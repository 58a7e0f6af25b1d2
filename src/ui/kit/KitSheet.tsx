// The kit's living sheet: every component with its variants and states, in the look, language and
// direction that its reader chooses. Its texts are the app's own, so that their lengths are real.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { getLanguage } from '#/i18n/languages';
import {
  allowRtlLayout,
  forceRtlLayout,
  isLayoutRtl,
  reloadApp,
} from '#/platform/window/layoutDirection';
import { Card } from '../Card';
import { InApp } from '../InApp';
import { KeyboardSafeScrollView } from '../keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '../keyboard/KeyboardSafeView';
import { LanguagePickerSheet } from '../pickers/LanguagePickerSheet';
import { Row } from '../Row';
import { ScreenHeader } from '../ScreenHeader';
import { Segmented } from '../Segmented';
import { space, useColors } from '../theme';
import { ButtonSamples } from './ButtonSamples';
import { ChoiceSamples } from './ChoiceSamples';
import { FormSample } from './FormSample';
import { OverlaySamples } from './OverlaySamples';
import { TokenSamples } from './TokenSamples';

type Look = 'dark' | 'light';

/**
 * Holds the look above `InApp`, because `Page` reads its colours from inside it. `Page` gets the
 * setter, so a choice made below comes back here and goes down again through `InApp`.
 */
export function KitSheet() {
  const [look, setLook] = useState<Look>('dark');
  return (
    <InApp look={look}>
      <Page look={look} onLook={setLook} />
    </InApp>
  );
}

/**
 * Both direction settings are made before the reload, so that the app starts again with them in
 * place. Passing false to both is what leads back from right to left.
 */
async function turnLayout(rtl: boolean) {
  allowRtlLayout(rtl);
  forceRtlLayout(rtl);
  await reloadApp('layout direction of the kit sheet');
}

/**
 * The two keyboard views work together here. The outer one pads its bottom by what the keyboard
 * covers, which makes the scroll view shorter; the scroll view's `onLayout` then brings the
 * focused field into the smaller band. The direction is not state: it is read from the layout on
 * each render, and choosing another one reloads the app.
 */
function Page({ look, onLook }: { look: Look; onLook: (look: Look) => void }) {
  const t = useTexts();
  const colors = useColors();
  const language = useLanguage();
  // Only says whether the picker is open. The picker reports no choice to this page; the language
  // shown in the row comes from `useLanguage`.
  const [choosing, setChoosing] = useState(false);
  return (
    <KeyboardSafeView style={[styles.page, { backgroundColor: colors.bg }]}>
      <ScreenHeader title="Tresolva UI" />
      <KeyboardSafeScrollView contentContainerStyle={styles.content}>
        <Card style={styles.controls}>
          <Segmented
            options={[
              { value: 'dark', label: 'Dark', icon: 'moon-outline' },
              { value: 'light', label: 'Light', icon: 'sunny-outline' },
            ]}
            value={look}
            onChange={onLook}
          />
          <Segmented
            options={[
              { value: 'ltr', label: 'Left to right' },
              { value: 'rtl', label: 'Right to left' },
            ]}
            value={isLayoutRtl() ? 'rtl' : 'ltr'}
            onChange={(direction) => void turnLayout(direction === 'rtl')}
          />
          <Row
            first
            icon="globe-outline"
            label={t('settings.language')}
            sublabel={getLanguage(language)?.nativeName}
            onPress={() => setChoosing(true)}
          />
        </Card>
        <View style={styles.columns}>
          <ButtonSamples />
          <ChoiceSamples />
          <FormSample />
          <OverlaySamples />
          <TokenSamples />
        </View>
      </KeyboardSafeScrollView>
      <LanguagePickerSheet visible={choosing} onClose={() => setChoosing(false)} />
    </KeyboardSafeView>
  );
}

/**
 * `page` sets no bottom padding, so its base counts as 0 and an overlap of 300 pads it by 300.
 * `columns` wraps, so the samples go side by side on a wide window and below each other on a
 * narrow one.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { padding: space.xl, gap: space.xxl },
  controls: { gap: space.md },
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: space.xxl },
});
