// The language of the interface.
import { useState } from 'react';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { getLanguage } from '#/i18n/languages';
import { LanguagePickerSheet } from '#/ui/pickers/LanguagePickerSheet';
import { Row } from '#/ui/Row';
import { RowCard, Section } from '../../shared/Section';

export function LanguageSection() {
  const t = useTexts();
  const language = useLanguage();
  const [isOpen, setOpen] = useState(false);
  // The row falls back to the bare language code when `getLanguage` knows no such language. The
  // sheet gets neither the current language nor a handler for the choice, so this section just
  // opens and closes it, and the row follows `useLanguage`.
  return (
    <Section label={t('settings.language')}>
      <RowCard>
        <Row
          first
          icon="language-outline"
          label={t('settings.languageLabel')}
          value={getLanguage(language)?.nativeName ?? language}
          onPress={() => setOpen(true)}
        />
      </RowCard>
      <LanguagePickerSheet visible={isOpen} onClose={() => setOpen(false)} />
    </Section>
  );
}
