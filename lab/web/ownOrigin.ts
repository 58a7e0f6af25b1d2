// The lab answers only the pages that it served itself. Another site open in the same browser can
// reach this machine's ports too, and can even give them a name of its own.
import type { IncomingMessage } from 'node:http';

/** To a browser each name is a site with a storage of its own: another phone. */
export const OWN_NAMES = {
  phone: '127.0.0.1',
  secondPhone: 'localhost',
  quickSupport: 'quick-support.localhost',
};

export const nameAskedFor = ({ headers }: IncomingMessage) =>
  (headers.host ?? '').replace(/:\d+$/, '');

export function isOwnOrigin(request: IncomingMessage): boolean {
  const { host, origin } = request.headers;
  const isOwnName = Object.values(OWN_NAMES).includes(nameAskedFor(request));
  return isOwnName && (origin === undefined || origin === `http://${host}`);
}
