// What became of something that was asked of the remote device or of the service. Work on a computer has
// three ends: done, failed, or nobody knows. Screens, records and the assistant all read them here.
import { CHANNEL_CLOSED, CHANNEL_LOST, LISTING_TIMEOUT } from '#/files/engine/errors';
import { type TextKey, translate } from '#/i18n/i18n';
import { type RemoteCommandResult, Unanswered } from '#/webrtc/channels/toolRequesters';
import { SESSION_INTERRUPTED } from '#/webrtc/files/FileLink';

type Failure = {
  /** For the user, in their language. */
  error: string;
  /** For the assistant, as the device or its channel said it. */
  reason: string;
  /** No answer came. The work may have run, or still be running, so nobody may call it a failure. */
  mayHaveRun: boolean;
};

export type Outcome<Result> =
  { result: Result; error?: undefined } | ({ result?: undefined } & Failure);

/** The app itself refuses. The assistant reads its reason, the user only that there is nothing to be had. */
export class NotHere extends Error {}

const LINE_IS_DOWN = [CHANNEL_CLOSED, CHANNEL_LOST, SESSION_INTERRUPTED];

/** What the line or the app did, and not the device. */
function ownFailure(failure: unknown): TextKey | null {
  if (failure instanceof NotHere) return 'files.newFolderErrUnsupported';
  if (failure instanceof Unanswered) {
    return failure.why === 'late' ? 'errors.timeout' : 'errors.network';
  }
  const reason = reasonOf(failure);
  if (reason === LISTING_TIMEOUT) return 'errors.timeout';
  return LINE_IS_DOWN.includes(reason) ? 'errors.network' : null;
}

/** Of a question, which changes nothing, however often it is asked. */
export function outcomeOf<Result>(
  task: () => Promise<Result>,
  describe = (failure: unknown) => {
    const text = ownFailure(failure);
    return text ? translate(text) : reasonOf(failure);
  },
): Promise<Outcome<Result>> {
  return settle(task, (failure) => ({ error: describe(failure), mayHaveRun: false }));
}

/** Of work that changes the remote computer. */
export function outcomeOfWork(
  task: () => Promise<RemoteCommandResult>,
): Promise<Outcome<RemoteCommandResult>> {
  return settle(task, (failure) => {
    if (!(failure instanceof Unanswered)) return { error: reasonOf(failure), mayHaveRun: false };
    const mayHaveRun = failure.why !== 'unsent';
    return { error: translate(mayHaveRun ? 'errors.mayHaveRun' : 'errors.network'), mayHaveRun };
  });
}

/** For the records: the computer's own code, -1 for a failure without one, and null where nobody knows. */
export function exitOf(outcome: Outcome<RemoteCommandResult>): number | null {
  if (outcome.result) return outcome.result.exit;
  return outcome.mayHaveRun ? null : -1;
}

async function settle<Result>(
  task: () => Promise<Result>,
  read: (failure: unknown) => Omit<Failure, 'reason'>,
): Promise<Outcome<Result>> {
  try {
    return { result: await task() };
  } catch (failure) {
    return { ...read(failure), reason: reasonOf(failure) };
  }
}

function reasonOf(failure: unknown): string {
  return (failure instanceof Error && failure.message) || String(failure);
}
