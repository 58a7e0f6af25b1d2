// The address of an account.
import { useTexts } from '#/i18n/i18n';
import { TextField, type TextFieldProps } from '#/ui/TextField';
import { MOVES_ON } from '../shared/enterKey';

export function EmailField(field: TextFieldProps) {
  const t = useTexts();
  return (
    <TextField
      placeholder={t('login.emailPlaceholder')}
      inputMode="email"
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      {...MOVES_ON}
      {...field}
    />
  );
}
