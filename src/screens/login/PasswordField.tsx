// A password, masked until the user wants to see it.
import { RevealButton, TextField, type TextFieldProps } from '#/ui/TextField';

type PasswordFieldProps = TextFieldProps & {
  shown: boolean;
  /** Without it the field has no button that shows what is typed. */
  onReveal?: (shown: boolean) => void;
};

export function PasswordField({ shown, onReveal, ...field }: PasswordFieldProps) {
  return (
    <TextField
      secureTextEntry={!shown}
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      end={onReveal && <RevealButton shown={shown} onToggle={() => onReveal(!shown)} />}
      {...field}
    />
  );
}
