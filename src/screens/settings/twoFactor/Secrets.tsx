// What the service shows only once: the key for the authenticator app, and the recovery codes.
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import type { TwoFactorSetup } from '#/api/twoFactor';
import { useTexts } from '#/i18n/i18n';
import { ErrorLine } from '#/ui/ErrorLine';
import { Labelled } from '#/ui/Field';
import { LEFT_TO_RIGHT } from '#/ui/leftToRight';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, radius, space, useColors } from '#/ui/theme';
import { useCopy } from '#/ui/useCopy';
import { useHasBeenSeen } from '#/ui/useHasBeenSeen';
import { Paragraph } from '../../shared/Form';

/**
 * The key can be scanned as a picture, selected as text or copied. The picture lies on a white
 * ground in either theme and is exempt from the system's inverted colours, since many scanners
 * need dark marks on a light margin.
 */
export function SetupKey({ setup: { qrCodeUrl, secret } }: { setup: TwoFactorSetup }) {
  const t = useTexts();
  const { text } = useColors();
  return (
    <>
      <Paragraph color={text}>{t('settings.twofa.setupIntro')}</Paragraph>
      <View style={styles.ground}>
        <Image
          accessibilityIgnoresInvertColors
          alt={t('settings.twofa.title')}
          aria-label={t('settings.twofa.title')}
          source={{ uri: qrCodeUrl }}
          style={styles.qr}
        />
      </View>
      <Labelled label={t('settings.twofa.secretLabel')}>
        <SecretBox texts={[secret]} />
      </Labelled>
      <CopyButton text={secret} />
    </>
  );
}

/**
 * The codes come from the caller and are not kept here, so they are gone from the page once
 * `onDone` makes the caller leave this step. They are copied with one code to a line.
 */
export function RecoveryCodes({ codes, onDone }: { codes: readonly string[]; onDone: () => void }) {
  const t = useTexts();
  const { text, warning } = useColors();
  // It comes to lie where the last button was, and nobody can show the codes again.
  const hasBeenSeen = useHasBeenSeen();
  return (
    <>
      <Paragraph color={text}>{t('settings.twofa.recoveryIntro')}</Paragraph>
      <SecretBox texts={codes} />
      <CopyButton text={codes.join('\n')} />
      <Paragraph color={warning}>{t('settings.twofa.recoveryWarning')}</Paragraph>
      <PrimaryButton
        label={t('settings.twofa.recoveryDone')}
        disabled={!hasBeenSeen}
        onPress={onDone}
      />
    </>
  );
}

/** Two to a line; a single one has the line to itself. */
function SecretBox({ texts }: { texts: readonly string[] }) {
  const colors = useColors();
  const look = { backgroundColor: colors.inputBg, borderColor: colors.border };
  // Together with the wrapping of the box, a half width puts two texts on a line: five codes take
  // three lines. The setup key comes alone and gets the full width.
  const width = texts.length > 1 ? '50%' : '100%';
  // The `style` given here replaces the one that the spread `LEFT_TO_RIGHT` brings, so that one is
  // put into the list again; without it a part of the fixed direction would be lost in a
  // right-to-left language. The texts serve as keys and must differ from one another.
  return (
    <View role="list" {...LEFT_TO_RIGHT} style={[LEFT_TO_RIGHT.style, styles.box, look]}>
      {texts.map((text) => (
        <Text
          key={text}
          role="listitem"
          selectable
          style={[styles.secret, { width, color: colors.text }]}
        >
          {text}
        </Text>
      ))}
    </View>
  );
}

/**
 * Serves the setup key and the recovery codes alike, and shows success and failure in different
 * places: the button changes its icon and label, a refusal gets a line below.
 */
function CopyButton({ text }: { text: string }) {
  const t = useTexts();
  const { copied, copy } = useCopy<true>(true, null);
  const [isRefused, setRefused] = useState(false);
  // `copy` answers whether the text reached the clipboard. Setting the refusal from each answer
  // also takes the error away after a later success. `isSecret` has the text marked as sensitive
  // on Android, which hides it in the clipboard preview.
  const press = async () => setRefused(!(await copy(text, true, { isSecret: true })));
  return (
    <>
      <PrimaryButton
        variant="ghost"
        icon={copied ? 'checkmark' : 'copy-outline'}
        label={t(copied ? 'settings.twofa.copied' : 'settings.twofa.copy')}
        onPress={() => void press()}
      />
      {isRefused && <ErrorLine text={t('settings.twofa.errGeneric')} />}
    </>
  );
}

const styles = StyleSheet.create({
  ground: {
    alignSelf: 'center',
    padding: space.sm,
    borderRadius: radius.md,
    backgroundColor: '#fff',
  },
  qr: { width: 176, height: 176 },
  box: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: space.sm,
    borderRadius: radius.md,
    borderWidth: 1,
  },
  secret: {
    paddingVertical: space.xs,
    fontFamily: 'monospace',
    fontSize: font.label,
    textAlign: 'center',
  },
});
