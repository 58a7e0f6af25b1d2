// The code that the user of a phone without an account reads out.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { ErrorLine } from '#/ui/ErrorLine';
import { Hint } from '#/ui/Hint';
import { InSight } from '#/ui/keyboard/InSight';
import { formatGuestCodeInput, normalizeGuestCodeInput } from './connectCodes';
import type { ConnectForm } from './connectForm';
import { GlyphField } from './GlyphField';

type FieldProps = { form: ConnectForm; onChange: (change: Partial<ConnectForm>) => void };

export function GuestCodeField({ form, onChange }: FieldProps) {
  const t = useTexts();
  return (
    <View>
      <InSight>
        <GlyphField
          glyph="key-outline"
          value={formatGuestCodeInput(form.guestCode)}
          onChangeText={(text) => onChange({ guestCode: normalizeGuestCodeInput(text) })}
          aria-label={t('devices.quickSupportCode')}
          placeholder={t('devices.quickSupportCodePlaceholder')}
          autoCapitalize="characters"
          autoCorrect={false}
          inputStyle={styles.code}
        />
        <ErrorLine text={form.error} />
      </InSight>
      <Hint>{t('devices.quickSupportHint')}</Hint>
    </View>
  );
}

const styles = StyleSheet.create({ code: { letterSpacing: 2 } });
