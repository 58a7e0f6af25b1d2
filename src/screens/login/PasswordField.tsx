// A password, masked until the user wants to see it.
import { TextField, type TextFieldProps } from '#/ui/TextField';

export function PasswordField({ shown, ...field }: TextFieldProps & { shown: boolean }) {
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
