// Opens the chat, and says how many messages have come since: a banner goes after a few seconds.
import { useTexts } from '#/i18n/i18n';
import { type ButtonVariant, PrimaryButton } from '#/ui/PrimaryButton';
import type { MobileHostState } from '../ground/hostState';

type ChatButtonProps = { host: MobileHostState; variant?: ButtonVariant };

export function ChatButton({ host, variant }: ChatButtonProps) {
  const t = useTexts();
  const name = t('chat.toolLabel');
  const { unreadChat } = host;
  return (
    <PrimaryButton
      variant={variant}
      icon={unreadChat > 0 ? 'chatbubble-ellipses' : 'chatbubble-ellipses-outline'}
      label={unreadChat > 0 ? `${name} (${unreadChat > 9 ? '9+' : unreadChat})` : name}
      onPress={host.openChat}
    />
  );
}
