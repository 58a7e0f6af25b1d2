// What the data of a notification says, and what follows from it.
import { asObject, asText, type JsonObject, parseJson } from '#/common/json';
import type { DeliveredNotification } from '#/platform/notifications/notificationTypes';

/** The service sends a `kind`: "connection_request" or "auth_check". The phone's own notifications
 * carry a `type`: "consentRequest" or "sessionEvent". */
export type PushPayload = JsonObject;

function filled(value: unknown): PushPayload | undefined {
  const object = asObject(value);
  return object && Object.keys(object).length > 0 ? object : undefined;
}

const fromBody = (body: unknown) => filled(parseJson(asText(body) ?? ''));

/** The payload is the notification's own data, unless that only wraps it in a text named `body`. */
export function extractPushData({
  data,
  remoteBody,
}: DeliveredNotification): PushPayload | undefined {
  const own = filled(data);
  return own ? (fromBody(own.body) ?? own) : fromBody(remoteBody);
}

export function shouldPresentInForeground(data: unknown): boolean {
  const { kind, type } = asObject(data) ?? {};
  return kind === 'connection_request' || type === 'consentRequest' || type === 'sessionEvent';
}

/** The service's silent word that the session may have ended. */
export function asksForAuthCheck(data: unknown): boolean {
  return asObject(data)?.kind === 'auth_check';
}
