// Names the language of the interface, and opens the choice of others.
import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { getLanguage } from '#/i18n/languages';
import { described } from '#/ui/described';
import { Icon } from '#/ui/Icon';
import { LanguagePickerSheet } from '#/ui/pickers/LanguagePickerSheet';
import { font, radius, space, useColors } from '#/ui/theme';

export function LanguageButton() {
  const t = useTexts();
  const colors = useColors();
  const language = useLanguage();
  const name = getLanguage(language)?.nativeName ?? language;
  // Null until the first tap: the app opens without setting up the sheet.
  const [choosing, setChoosing] = useState<boolean | null>(null);
  return (
    <>
      <Pressable
        role="button"
        aria-label={t('settings.languageLabel')}
        {...described(name)}
        hitSlop={space.xs}
        onPress={() => setChoosing(true)}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: colors.cardBg, borderColor: colors.border },
          pressed && styles.pressed,
        ]}
      >
        <Icon name="globe-outline" size={16} color={colors.subtext} />
        <Text style={[styles.label, { color: colors.text }]}>{name}</Text>
      </Pressable>
      {choosing !== null && (
        <LanguagePickerSheet visible={choosing} onClose={() => setChoosing(false)} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-end',
    gap: space.sm,
    paddingHorizontal: space.md,
    borderRadius: radius.pill,
    borderWidth: 1,
  },
  pressed: { opacity: 0.6 },
  label: { fontSize: font.label, fontWeight: '600' },
});
