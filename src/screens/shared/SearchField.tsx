// The line that narrows a list down.
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { TextField } from '#/ui/TextField';
import { useColors } from '#/ui/theme';
import { VERBATIM } from './Form';

type SearchFieldProps = { placeholder: string; text: string; onChange: (text: string) => void };

export function SearchField({ placeholder, text, onChange }: SearchFieldProps) {
  const t = useTexts();
  const { subtext } = useColors();
  return (
    <TextField
      {...VERBATIM}
      value={text}
      onChangeText={onChange}
      placeholder={placeholder}
      enterKeyHint="search"
      start={<Icon name="search-outline" size={18} color={subtext} />}
      end={
        text !== '' && (
          <IconButton
            name="close-circle"
            size={18}
            accessibilityLabel={t('files.searchClear')}
            onPress={() => onChange('')}
          />
        )
      }
    />
  );
}
