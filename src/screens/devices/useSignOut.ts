// Asks before it signs the user out.
import { useAuth } from '#/auth/AuthProvider';
import { translate } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';

export function useSignOut(): () => void {
  const { logout } = useAuth();
  const ask = async () => {
    const confirmed = await confirmDialog({
      title: translate('settings.logoutConfirmTitle'),
      message: translate('settings.logoutConfirmMsg'),
      action: translate('settings.logoutConfirm'),
      destructive: true,
    });
    if (confirmed) await logout();
  };
  return () => void ask();
}
