// Asks before it signs the user out, which takes as long as the service takes to hear of it.
import { useState } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { useLifetime } from '#/common/useLifetime';
import { translate } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';

export function useSignOut(): { isSigningOut: boolean; signOut: () => void } {
  const { logout } = useAuth();
  const until = useLifetime();
  const [isSigningOut, setSigningOut] = useState(false);
  const ask = async () => {
    const confirmed = await confirmDialog({
      title: translate('settings.logoutConfirmTitle'),
      message: translate('settings.logoutConfirmMsg'),
      action: translate('settings.logoutConfirm'),
      destructive: true,
      until,
    });
    if (!confirmed) return;
    setSigningOut(true);
    await logout();
    setSigningOut(false);
  };
  return { isSigningOut, signOut: () => void ask() };
}
