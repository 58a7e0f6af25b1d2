// The address of an account.
import type { ComponentProps, Ref } from 'react';
import type { TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { TextField } from '#/ui/TextField';
import { MOVES_ON } from './enterKey';

/** The properties of a field that others can give the focus to. */
export type FieldProps = ComponentProps<typeof TextField> & { ref?: Ref<TextInputInstance> };

export function EmailField(field: FieldProps) {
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
