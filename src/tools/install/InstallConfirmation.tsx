// Names the installer that is about to run, and asks how: silently, or with its own wizard.
import { StyleSheet, View } from 'react-native';
import type { InstallMode } from '#/api/auditLog';
import type { FileInfo } from '#/files/engine/listing';
import { displayPath } from '#/files/panel/panelPaths';
import { useTexts } from '#/i18n/i18n';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { TextField } from '#/ui/TextField';
import { font, space, useColors } from '#/ui/theme';
import { Code, MONOSPACE } from '../shared/Code';
import { Label } from '../shared/Label';
import { UnlessCramped } from '../shared/ToolSheet';

type InstallConfirmationProps = {
  installer: FileInfo;
  silentArguments: string;
  onArguments: (text: string) => void;
  canInstall: boolean;
  onBack: () => void;
  onInstall: (mode: InstallMode) => void;
};

export function InstallConfirmation(props: InstallConfirmationProps) {
  const { installer, silentArguments, onArguments, canInstall, onBack, onInstall } = props;
  const t = useTexts();
  const colors = useColors();
  return (
    <>
      <KeyboardSafeScrollView contentContainerStyle={styles.page}>
        <Label kind="name" numberOfLines={2} style={styles.name}>
          {installer.name}
        </Label>
        <View style={styles.group}>
          <Label kind="detail">{t('appInstall.pathLabel')}</Label>
          <Code selectable numberOfLines={3}>
            {displayPath(installer.path)}
          </Code>
        </View>
        <Label kind="detail">{t('appInstall.confirmBody')}</Label>
        <View style={styles.group}>
          <Label>{t('appInstall.silentFlagLabel')}</Label>
          <TextField
            value={silentArguments}
            onChangeText={onArguments}
            aria-label={t('appInstall.silentFlagLabel')}
            placeholder="/S"
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            disableFullscreenUI
            inputStyle={MONOSPACE}
          />
          <Label kind="detail">{t('appInstall.silentFlagHint')}</Label>
        </View>
      </KeyboardSafeScrollView>
      <UnlessCramped sidewaysOnly>
        <View style={[styles.footer, { borderTopColor: colors.borderStrong }]}>
          <PrimaryButton
            label={t('appInstall.back')}
            variant="ghost"
            onPress={onBack}
            style={styles.button}
          />
          <PrimaryButton
            label={t('appInstall.interactiveButton')}
            variant="ghost"
            disabled={!canInstall}
            onPress={() => onInstall('interactive')}
            style={styles.button}
          />
          <PrimaryButton
            label={t('appInstall.installButton')}
            disabled={!canInstall}
            onPress={() => onInstall('silent')}
            style={styles.button}
          />
        </View>
      </UnlessCramped>
    </>
  );
}

const styles = StyleSheet.create({
  page: { gap: space.lg, padding: space.lg },
  name: { fontSize: font.title, lineHeight: 24 },
  group: { gap: space.xs + 2 },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingTop: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  button: { flexGrow: 1, paddingHorizontal: space.md },
});
