// The notification channels that users see in Android's settings.
import { createAlertChannel } from '#/platform/notifications/notifications';

export const PUSH_CHANNEL_ID = 'zqr-alerts';
const PUSH_CHANNEL_NAME = 'Alertes Tresolva';
const PUSH_CHANNEL_VIBRATION_PATTERN = [0, 250, 250, 250];

export const SESSION_CONNECT_CHANNEL_ID = 'zqr-session-connect';
export const SESSION_CONNECT_CHANNEL_NAME = 'Connexions de techniciens Tresolva';

export const SESSION_EVENTS_CHANNEL_ID = 'zqr-session-events';
export const SESSION_EVENTS_CHANNEL_NAME = 'Activité des sessions Tresolva';

export async function ensureAndroidChannel(): Promise<void> {
  await createAlertChannel({
    id: PUSH_CHANNEL_ID,
    name: PUSH_CHANNEL_NAME,
    vibrationPattern: PUSH_CHANNEL_VIBRATION_PATTERN,
  });
}
