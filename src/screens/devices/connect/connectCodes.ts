// The codes by which a machine is reached without picking it from the list.
import { CLIENT_ID } from '#/api/clientId';
import { latinDigits } from '#/common/latinDigits';

const QR_CONNECT_SCHEME = 'zqr://connect/';
export const ID_LENGTH = 9;
const GUEST_CODE_RAW_LENGTH = 6;

/** The client ID in a scanned text, or null when the text is of another kind. */
export function parseQrConnectPayload(value: unknown): string | null {
  const text = typeof value === 'string' ? value.trim() : '';
  if (!text.startsWith(QR_CONNECT_SCHEME)) return null;
  const clientId = text.slice(QR_CONNECT_SCHEME.length);
  return CLIENT_ID.test(clientId) ? clientId : null;
}

/** An ID without the blanks and unseen marks that come with it when it is pasted. Its field has no
 * `maxLength`, and nor has the code's: that would cut "123 456 789" before the blanks are gone. */
export function withoutBlanks(text: string): string {
  return text.replace(/[\s\u200e\u200f\u2066-\u2069]/g, '');
}

/** A guest code as it is sent: capitals and digits only. */
export function normalizeGuestCodeInput(text: string): string {
  return latinDigits(text)
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, GUEST_CODE_RAW_LENGTH);
}

/** A guest code as it is read out: "AB3-9KF". */
export function formatGuestCodeInput(code: string): string {
  return code.length > 3 ? `${code.slice(0, 3)}-${code.slice(3)}` : code;
}
