// A password, masked until the user wants to see it.
import { TextField } from '#/ui/TextField';
import type { FieldProps } from './EmailField';

export function PasswordField({ shown, ...field }: FieldProps & { shown: boolean }) {
  return (
    <TextField
      secureTextEntry={!shown}
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      {...field}
    />
  );
}
