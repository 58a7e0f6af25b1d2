// The two colours of a brand, and those that its new logo proposes.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Field } from '#/ui/Field';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { radius, space, useColors } from '#/ui/theme';
import { VERBATIM } from '../../shared/Form';
import { type BrandingDraft, isColor } from './brandingDraft';

/**
 * Each name is a key of the draft and also part of the text keys: 'primary' leads to
 * `branding.settings.primaryColor`.
 */
const RANKS = ['primary', 'secondary'] as const;

type BrandColorsProps = {
  draft: BrandingDraft;
  isLocked: boolean;
  onEdit: (change: Partial<BrandingDraft>) => void;
};

/**
 * Holds no state: each change goes up as a partial draft. Typing and taking the proposal both set
 * `hasColors`, so either way the draft counts as having colours.
 */
export function BrandColors({ draft, isLocked, onEdit }: BrandColorsProps) {
  const t = useTexts();
  const { suggestion } = draft;
  // When the proposal goes, the button that removes the branding moves up into its place.
  useSecondTapShield(suggestion !== null);
  // Seven characters are enough for '#' and six digits. Taking the proposal copies its two colours
  // over the draft and sets `suggestion` to null in the same edit, which removes the row.
  return (
    <>
      <View style={styles.fields}>
        {RANKS.map((rank) => (
          <View key={rank} style={styles.grows}>
            <Field
              {...VERBATIM}
              label={t(`branding.settings.${rank}Color`)}
              placeholder={t(`branding.settings.${rank}ColorPlaceholder`)}
              start={<Swatch color={draft[rank]} />}
              maxLength={7}
              editable={!isLocked}
              value={draft[rank]}
              onChangeText={(text) => onEdit({ [rank]: text, hasColors: true })}
              inputStyle={styles.input}
            />
          </View>
        ))}
      </View>
      {suggestion && (
        <View style={styles.suggestion}>
          <Swatch color={suggestion.primary} />
          <Swatch color={suggestion.secondary} />
          <PrimaryButton
            variant="ghost"
            label={t('branding.settings.suggestFromLogo')}
            disabled={isLocked}
            onPress={() => onEdit({ ...suggestion, hasColors: true, suggestion: null })}
            style={styles.grows}
          />
        </View>
      )}
    </>
  );
}

/**
 * Shows a colour while it is being typed: an incomplete one leaves just the border, because React
 * Native skips a `false` in a list of styles. The draft keeps the text as typed, so spaces are
 * trimmed before it becomes a style.
 */
function Swatch({ color }: { color: string }) {
  const { borderStrong } = useColors();
  const fill = isColor(color) && { backgroundColor: color.trim() };
  return <View style={[styles.swatch, { borderColor: borderStrong }, fill]} />;
}

/**
 * `flex-end` keeps the two inputs level when one label takes more lines than the other. The fixed
 * writing direction leaves the '#' in front in languages written from right to left.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', alignItems: 'flex-end', gap: space.sm },
  grows: { flex: 1 },
  input: { paddingStart: space.sm, paddingEnd: space.xs, writingDirection: 'ltr' },
  suggestion: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  swatch: { width: 24, height: 24, borderRadius: radius.sm, borderWidth: 1 },
});
