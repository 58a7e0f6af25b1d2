// The platform's `fetch`, given up when it takes too long: a phone itself would wait for ever.
import { withTimeLimit } from '#/common/timeLimit';

const USUAL_LIMIT_MS = 30_000;

export function fetchInTime(
  url: string,
  options: RequestInit = {},
  limitMs: number = USUAL_LIMIT_MS,
): Promise<Response> {
  return withTimeLimit(limitMs, (signal) => fetch(url, { ...options, signal }));
}
