// Tells devices apart before they have said a word, as their network addresses would outside the lab.
// A browser is given a cookie with the app; the lab's own clients name themselves when they knock.
import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';

const markOf = ({ headers }: IncomingMessage) =>
  /(?:^|; )lab_device=([\w-]+)/.exec(headers.cookie ?? '')?.[1];

export function markDevice(request: IncomingMessage, response: ServerResponse): void {
  if (markOf(request)) return;
  response.setHeader('Set-Cookie', `lab_device=${randomUUID()}; Path=/; HttpOnly`);
}

export function deviceOf(request: IncomingMessage): string {
  const named = new URL(request.url ?? '', 'http://lab').searchParams.get('device');
  return named ?? markOf(request) ?? 'unknown';
}
