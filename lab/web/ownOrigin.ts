// The lab answers only the pages that it served itself. Another site open in the same browser can
// reach this machine's ports too, and can even give them a name of its own.
import type { IncomingMessage } from 'node:http';

const OWN_NAMES = ['127.0.0.1', 'localhost'];

export function isOwnOrigin({ headers }: IncomingMessage): boolean {
  const { host = '', origin } = headers;
  const isOwnName = OWN_NAMES.includes(host.replace(/:\d+$/, ''));
  return isOwnName && (origin === undefined || origin === `http://${host}`);
}
