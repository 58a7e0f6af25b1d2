// Asks whether to restart the remote machine, and says what will happen.
import { useTexts } from '#/i18n/i18n';
import { ConfirmCard, WarningLine } from '#/tools/shared/ConfirmCard';
import { Label } from '#/tools/shared/Label';
import { useHostFacts } from '../ground/HostFacts';
import { needsSignInOnSite } from '../ground/hostAnnouncements';
import type { Reboot } from './useReboot';

/**
 * Draws from the state of useReboot and hands taps back to it. The confirm handler closes the
 * question itself, so nothing here has to.
 */
export function RebootDialog({ reboot }: { reboot: Reboot }) {
  const t = useTexts();
  const facts = useHostFacts();
  // Stands after both hooks, since React needs the same hooks in the same order whether or not the
  // question is open.
  if (!reboot.isAsking) return null;
  return (
    <ConfirmCard
      title={t('reboot.confirmTitle')}
      tone="accent"
      icon="refresh"
      cancel={t('reboot.cancel')}
      onCancel={reboot.cancel}
      action={t('reboot.confirm')}
      onAction={reboot.confirm}
    >
      <Label tone="plain">{t('reboot.confirmBody')}</Label>
      <Label kind="detail">{t('reboot.confirmHint')}</Label>
      {needsSignInOnSite(facts) && <WarningLine text="reboot.autoLoginWarning" />}
    </ConfirmCard>
  );
}
