// The layout by which the keys of an attached keyboard become characters.
import { useState } from 'react';
import { useTexts } from '#/i18n/i18n';
import {
  PHYSICAL_KEYBOARD_LAYOUTS,
  physicalKeyboardLayoutLabelKey,
} from '#/session/keys/physicalLayouts';
import { useSettings } from '#/settings/SettingsProvider';
import { OptionPickerSheet } from '#/ui/pickers/OptionPickerSheet';
import { Row } from '#/ui/Row';
import { RowCard, Section } from '../../shared/Section';

export function KeyboardSection() {
  const t = useTexts();
  const { settings, updateSettings } = useSettings();
  const [isOpen, setOpen] = useState(false);
  // Row and sheet both read the layout from the settings and no copy is kept in state, so the two
  // cannot disagree.
  const current = settings.physicalKeyboardLayout;

  // The sheet hands back a plain string. Looking it up in the list gives it the layout's own type,
  // and a code that is not listed changes nothing. The sheet is not closed here: `isOpen` turns
  // false through `onClose` alone.
  const choose = (code: string) => {
    const physicalKeyboardLayout = PHYSICAL_KEYBOARD_LAYOUTS.find((layout) => layout === code);
    if (physicalKeyboardLayout) updateSettings({ physicalKeyboardLayout });
  };

  return (
    <Section label={t('settings.kbLayoutSection')} hint={t('settings.kbLayoutHint')}>
      <RowCard>
        <Row
          first
          icon="keypad-outline"
          label={t('settings.kbLayoutLabel')}
          value={t(physicalKeyboardLayoutLabelKey(current))}
          onPress={() => setOpen(true)}
        />
      </RowCard>
      <OptionPickerSheet
        visible={isOpen}
        title={t('settings.kbLayoutSection')}
        options={PHYSICAL_KEYBOARD_LAYOUTS.map((code) => ({
          code,
          label: t(physicalKeyboardLayoutLabelKey(code)),
        }))}
        selected={current}
        onSelect={choose}
        onClose={() => setOpen(false)}
      />
    </Section>
  );
}
