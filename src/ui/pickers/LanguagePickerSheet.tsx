// The sheet in which the user chooses the language of the interface.
import { useLifetime } from '#/common/useLifetime';
import { setAppLanguage, useLanguage, useTexts } from '#/i18n/i18n';
import { getLanguage } from '#/i18n/languages';
import { AVAILABLE_LANGUAGES } from '#/i18n/pickerOrder';
import { useSettings } from '#/settings/SettingsProvider';
import { BottomSheet } from '../BottomSheet';
import { showDialog } from '../dialogs/dialogs';
import { PickerList, type PickerRow } from './PickerList';

function languageRow(code: string): PickerRow {
  // The defaults apply from left to right, so the second can lean on the first. A code without an
  // entry, say "xx", gets "xx" for both names; they are equal, and the row has no second line.
  const { nativeName = code, englishName = nativeName } = getLanguage(code) ?? {};
  return {
    code,
    label: nativeName,
    sublabel: englishName === nativeName ? undefined : englishName,
  };
}

export function LanguagePickerSheet({
  visible,
  onClose,
}: {
  visible: boolean;
  onClose: () => void;
}) {
  const t = useTexts();
  const selected = useLanguage();
  const { updateSettings, setRestartNeeded } = useSettings();
  const until = useLifetime();

  const select = (code: string) => {
    // The sheet closes at once, before the switch has succeeded; a failure is therefore told in a
    // dialog and not in the sheet.
    onClose();
    setAppLanguage(code).then(
      (restartNeeded) => {
        // Stored only after the switch has succeeded, so a failed one leaves the old setting. The
        // restart flag is only ever raised here: a later choice that needs no restart doesn't take
        // it back.
        updateSettings({ language: code });
        if (restartNeeded) setRestartNeeded(true);
      },
      (error: unknown) => {
        // A rejection with this message ends quietly, without a warning or a dialog.
        if (error instanceof Error && error.message === 'SUPERSEDED') return;
        console.warn('[i18n]', code, error);
        showDialog({ title: t('settings.language'), message: t('errors.network'), until });
      },
    );
  };

  return (
    <BottomSheet visible={visible} title={t('settings.language')} onClose={onClose}>
      <PickerList
        rows={AVAILABLE_LANGUAGES.map(languageRow)}
        selected={selected}
        onSelect={select}
        testID="lang"
      />
    </BottomSheet>
  );
}
