// Asks before it signs the user out.
import { useLifetime } from '#/common/useLifetime';
import { translate } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { useAuth } from './AuthProvider';

/**
 * The function it gives returns at once, without waiting for the answer, so a button can call it
 * directly. The session is left as it is unless the user confirms.
 */
export function useSignOut(): () => void {
  const { logout } = useAuth();
  const until = useLifetime();
  const ask = async () => {
    const confirmed = await confirmDialog({
      title: translate('settings.logoutConfirmTitle'),
      message: translate('settings.logoutConfirmMsg'),
      action: translate('settings.logoutConfirm'),
      destructive: true,
      until,
    });
    if (confirmed) await logout();
  };
  return () => void ask();
}
