// Asks whether to restart the remote machine, and says what will happen.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { useHostFacts } from '../core/HostFacts';
import { useDuties } from '../core/SessionDuties';
import { DialogButtons } from '../overlays/DialogButtons';
import { DialogCard, DialogText } from '../overlays/DialogCard';
import { needsSignInOnSite } from '../rules/reboot';
import { sessionColors } from '../sessionTheme';

export function RebootDialog() {
  const t = useTexts();
  const facts = useHostFacts();
  const { reboot } = useDuties();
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
