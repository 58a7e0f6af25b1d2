// The last sign-in link that the service has judged. Android keeps the link that opened the app, and
// hands it on again when it starts the app anew; a link whose answer was lost is still good.
import { ApiError } from '#/api/ApiError';
import type { LoginResult } from '#/api/authentication';
import { sha256Hex } from '#/platform/device/digest';
import { readSecure, writeSecure } from '#/platform/storage/secureStorage';

const SPENT_LINK_KEY = 'zqr_spent_link';

/** A lock, a limit or a breakdown says nothing of the link itself. */
const VERDICTS = [400, 401, 404, 409, 410];

/** The hash of its token, for the run. */
let spent: string | null = null;
/** A link that led to a second factor, which is still to be given. */
let awaitingCode: { token: string; challengeToken: string } | null = null;

/** Never fails: where it can't be known, the service knows. */
export async function isSpentLink(token: string): Promise<boolean> {
  try {
    spent ??= await readSecure(SPENT_LINK_KEY);
    return spent !== null && spent === (await sha256Hex(token));
  } catch {
    return false;
  }
}

function noteSpent(token: string): void {
  const note = async () => {
    spent = await sha256Hex(token);
    await writeSecure(SPENT_LINK_KEY, spent);
  };
  note().catch(() => undefined);
}

/** Uses a link once: asks the service, unless it has judged this one already. */
export async function spendLink(
  token: string,
  ask: () => Promise<LoginResult>,
): Promise<LoginResult> {
  if (await isSpentLink(token)) throw new ApiError(401, 'This link was used before');
  try {
    const result = await ask();
    // Android may end the app while its user looks up the code. They are to hear what became of the link.
    if ('requires2fa' in result) awaitingCode = { token, challengeToken: result.challengeToken };
    else noteSpent(token);
    return result;
  } catch (error) {
    if (error instanceof ApiError && VERDICTS.includes(error.status)) noteSpent(token);
    throw error;
  }
}

/** The second factor was right: whatever led to it has served. */
export function passedSecondFactor(challengeToken: string): void {
  if (awaitingCode?.challengeToken === challengeToken) noteSpent(awaitingCode.token);
  awaitingCode = null;
}
