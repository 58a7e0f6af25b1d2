// The code that enrols a device as a client station, typed or scanned.

const QR_CLIENT_STATION_SCHEME = 'zqr://client-station/';

// Letters that are easily taken for digits are read as those.
const CODE = /^[0-9A-HJKMNP-TV-Z]{16}$/;

/** The 16 symbols of a code as someone typed it, or null. */
export function normalizeEnrollmentCode(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const code = value.replace(/[-\s]/g, '').toUpperCase().replace(/O/g, '0').replace(/[IL]/g, '1');
  return CODE.test(code) ? code : null;
}

/** "XXXX-XXXX-XXXX-XXXX" */
export function formatEnrollmentCode(code: string): string {
  return code.match(/.{1,4}/gs)?.join('-') ?? '';
}

export function buildClientStationQrPayload(code: string): string {
  const normalized = normalizeEnrollmentCode(code);
  if (!normalized) throw new Error('QR_INVALID_CLIENT_STATION_CODE');
  return QR_CLIENT_STATION_SCHEME + formatEnrollmentCode(normalized);
}

/** The code in a scanned text, which may also be the bare code. */
export function parseClientStationQrPayload(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const text = value.trim();
  const withScheme = text.toLowerCase().startsWith(QR_CLIENT_STATION_SCHEME);
  return normalizeEnrollmentCode(withScheme ? text.slice(QR_CLIENT_STATION_SCHEME.length) : text);
}
