// The notification that announces a waiting viewer while the app is not in front. Nothing here fails:
// the first trouble is logged, and no later one.
import { asText } from '#/common/json';
import { translate } from '#/i18n/i18n';
import {
  onNotificationTap,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import { ensureAndroidChannel, PUSH_CHANNEL_ID } from '#/push/channels';
import { extractPushData } from '#/push/notificationData';

const CONSENT_NOTIFICATION_TYPE = 'consentRequest';

let hasWarned = false;

function warn(error: unknown): null {
  if (!hasWarned) console.warn('[consentNotification]', error);
  hasWarned = true;
  return null;
}

/** Gives the notice's ID, or null when it could not be posted. */
export async function presentConsentNotification(
  viewerId: string,
  requesterEmail: string | undefined,
): Promise<string | null> {
  try {
    await ensureAndroidChannel();
    return await postNotice({
      channelId: PUSH_CHANNEL_ID,
      title: translate('host.consentNotification.title'),
      body: requesterEmail
        ? translate('host.consentNotification.bodyWithRequester', { id: requesterEmail })
        : translate('host.consentNotification.bodyGeneric'),
      data: { type: CONSENT_NOTIFICATION_TYPE, viewerId },
    });
  } catch (error) {
    return warn(error);
  }
}

export async function dismissConsentNotification(id: string | null): Promise<void> {
  if (id) await withdrawNotice(id).catch(warn);
}

/** Gives the way to stop listening. */
export function setupConsentNotificationResponseListener(
  onTap: (viewerId: string) => void,
): () => void {
  return onNotificationTap((notification) => {
    const data = extractPushData(notification);
    const viewerId = asText(data?.viewerId);
    if (data?.type === CONSENT_NOTIFICATION_TYPE && viewerId !== undefined) onTap(viewerId);
  });
}
