// Accepts the terms of use and the privacy policy, and opens both.
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { CheckBox } from '#/ui/CheckBox';
import { font, space, useColors } from '#/ui/theme';
import { openWebPage } from './webPages';

// Reaches up and down only: beside the links, a tap is meant for the box.
const LINE_GAP = { top: space.sm, bottom: space.sm };

type TermsCheckBoxProps = {
  accepted: boolean;
  disabled: boolean;
  onChange: (accepted: boolean) => void;
};

export function TermsCheckBox({ accepted, disabled, onChange }: TermsCheckBoxProps) {
  const t = useTexts();
  const { text } = useColors();
  const pieces = [
    t('signup.acceptPrefix'),
    t('signup.termsLinkTerms'),
    t('signup.acceptMiddle'),
    t('signup.termsLinkPrivacy'),
  ] as const;
  const [prefix, terms, middle, privacy] = pieces;
  return (
    <CheckBox label={pieces.join(' ')} checked={accepted} disabled={disabled} onChange={onChange}>
      <View style={styles.sentence}>
        <Text style={[styles.text, { color: text }]}>{prefix}</Text>
        <PageLink label={terms} disabled={disabled} onPress={() => openWebPage('/terms/')} />
        <Text style={[styles.text, { color: text }]}>{middle}</Text>
        <PageLink label={privacy} disabled={disabled} onPress={() => openWebPage('/privacy/')} />
      </View>
    </CheckBox>
  );
}

type PageLinkProps = { label: string; disabled: boolean; onPress: () => void };

function PageLink({ label, disabled, onPress }: PageLinkProps) {
  const { accent } = useColors();
  return (
    <Pressable role="button" disabled={disabled} hitSlop={LINE_GAP} onPress={onPress}>
      <Text style={[styles.text, styles.link, { color: accent }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  sentence: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.xs },
  text: { fontSize: font.body - 1, lineHeight: 22 },
  link: { fontWeight: '600' },
});
