// The platform's `fetch`, given up when the whole answer takes too long: a phone itself would wait for
// ever, also for the rest of an answer that has begun.
import { withTimeLimit } from '#/common/timeLimit';

const USUAL_LIMIT_MS = 30_000;

/** An answer that has arrived whole: reading it waits for nothing. */
export type Reply = Pick<Response, 'ok' | 'status' | 'headers' | 'text'> & {
  json(): Promise<unknown>;
};

/** The platform's `fetch` that leaves nothing on the device: a phone keeps replies on its disk, and
 * cookies, which would go with the next user's calls. */
export function fetchPrivately(url: string, options: RequestInit): Promise<Response> {
  const headers = new Headers(options.headers);
  headers.set('Cache-Control', 'no-store');
  return fetch(url, { ...options, headers, credentials: 'omit' });
}

export function fetchInTime(
  url: string,
  options: RequestInit = {},
  limitMs: number = USUAL_LIMIT_MS,
): Promise<Reply> {
  const work = async (signal: AbortSignal): Promise<Reply> => {
    const response = await fetchPrivately(url, { ...options, signal });
    const { ok, status, headers } = response;
    // A refusal is one even when its reasons are lost.
    const body = await (ok ? response.text() : response.text().catch(() => ''));
    return { ok, status, headers, text: async () => body, json: async () => JSON.parse(body) };
  };
  return withTimeLimit(limitMs, work, options.signal);
}
