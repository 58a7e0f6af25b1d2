/*
 * Shows the parts of a login form together in one card: text fields, a check box, an error line
 * and a button. The fields can be typed in and the box ticked, with their values kept in this
 * component's state; submitting does nothing. The error line doesn't depend on the input, so it
 * stays in view.
 */
import { useState } from 'react';
import { useTexts } from '#/i18n/i18n';
import { Card } from '../Card';
import { CheckBox } from '../CheckBox';
import { ErrorLine } from '../ErrorLine';
import { PrimaryButton } from '../PrimaryButton';
import { RevealButton, TextField } from '../TextField';
import { space } from '../theme';
import { Samples } from './Samples';

export function FormSample() {
  const t = useTexts();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  // One flag drives both the field and its button: `secureTextEntry` takes its opposite, so the
  // password starts out hidden.
  const [shown, setShown] = useState(false);
  // Starts ticked, so the checked state is seen without a press.
  const [kept, setKept] = useState(true);
  return (
    <Samples of="Form">
      <Card style={{ gap: space.md }}>
        <TextField
          value={email}
          onChangeText={setEmail}
          placeholder={t('login.emailPlaceholder')}
          inputMode="email"
          autoCapitalize="none"
        />
        <TextField
          value={password}
          onChangeText={setPassword}
          placeholder={t('login.passwordPlaceholder')}
          secureTextEntry={!shown}
          autoCapitalize="none"
          end={<RevealButton shown={shown} onToggle={() => setShown(!shown)} />}
        />
        <TextField value="123 456 789" editable={false} aria-label="Read only" />
        <CheckBox label={t('login.keepLoggedIn')} checked={kept} onChange={setKept} />
        <ErrorLine text={t('login.errCredentialsRequired')} />
        <PrimaryButton label={t('login.submit')} onPress={() => undefined} />
      </Card>
    </Samples>
  );
}
