// The password of a machine that nobody attends.
import { View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { ErrorLine } from '#/ui/ErrorLine';
import { Hint } from '#/ui/Hint';
import { InSight } from '#/ui/keyboard/InSight';
import { RevealButton } from '#/ui/TextField';
import type { ConnectForm } from './connectForm';
import { GlyphField } from './GlyphField';

type FieldProps = { form: ConnectForm; onChange: (change: Partial<ConnectForm>) => void };

export function PasswordField({ form, onChange }: FieldProps) {
  const t = useTexts();
  return (
    <View>
      <InSight>
        <GlyphField
          glyph="lock-closed-outline"
          value={form.password}
          onChangeText={(password) => onChange({ password })}
          aria-label={t('devices.unattendedPassword')}
          placeholder="••••••••"
          secureTextEntry={!form.passwordShown}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          importantForAutofill="no"
          textContentType="password"
          returnKeyType="send"
          end={
            <RevealButton
              shown={form.passwordShown}
              onToggle={() => onChange({ passwordShown: !form.passwordShown })}
            />
          }
        />
        <ErrorLine text={form.error} />
      </InSight>
      <Hint>{t('devices.unattendedHint')}</Hint>
    </View>
  );
}
