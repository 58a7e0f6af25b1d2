// Asks whether to restart the remote machine, and says what will happen.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { DialogButtons } from '../ground/DialogButtons';
import { DialogCard, DialogText } from '../ground/DialogCard';
import { useHostFacts } from '../ground/HostFacts';
import { needsSignInOnSite } from '../ground/hostAnnouncements';
import { sessionColors } from '../ground/sessionTheme';
import type { Reboot } from './useReboot';

export function RebootDialog({ reboot }: { reboot: Reboot }) {
  const t = useTexts();
  const facts = useHostFacts();
  if (!reboot.isAsking) return null;
  return (
    <DialogCard icon="refresh" title={t('reboot.confirmTitle')} onClose={reboot.cancel}>
      <DialogText>{t('reboot.confirmBody')}</DialogText>
      <Text style={[styles.hint, textStartStyle()]}>{t('reboot.confirmHint')}</Text>
      {needsSignInOnSite(facts) && (
        <View style={styles.warning}>
          <Icon name="warning" size={18} color={sessionColors.warning} />
          <Text style={[styles.warningText, textStartStyle()]}>{t('reboot.autoLoginWarning')}</Text>
        </View>
      )}
      <DialogButtons
        cancel={t('reboot.cancel')}
        onCancel={reboot.cancel}
        action={t('reboot.confirm')}
        onAction={reboot.confirm}
      />
    </DialogCard>
  );
}

const styles = StyleSheet.create({
  hint: { color: sessionColors.faint, fontSize: font.label, lineHeight: 19 },
  warning: { flexDirection: 'row', gap: space.sm },
  warningText: { flex: 1, color: sessionColors.warning, fontSize: font.label, lineHeight: 19 },
});
