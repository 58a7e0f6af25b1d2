// Changes the password, also for a user whose last change was made although its answer was lost.
import { apiChangePassword } from '#/api/account';

const codeOf = (error: unknown) => (error instanceof Error ? error.message : '');

export function passwordChanger(): typeof apiChangePassword {
  /** The new one may be the account's by now. */
  let unanswered: { current: string; next: string } | null = null;

  return async (current, next, keepOtherSessions) => {
    try {
      await apiChangePassword(current, next, keepOtherSessions);
    } catch (error) {
      const code = codeOf(error);
      const before = unanswered;
      if (code === 'UNKNOWN') unanswered = { current, next };
      if (code !== 'WRONG_CURRENT' || before?.current !== current) throw error;
      await apiChangePassword(before.next, next, keepOtherSessions).catch((refusal: unknown) => {
        if (codeOf(refusal) !== 'SAME_PASSWORD') throw refusal;
      });
    }
  };
}
