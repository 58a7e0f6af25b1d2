// A script on the remote computer, whoever wrote it. Waiting for its answer can be called off, its work
// can't: the answer is still heard when it comes.
import type { ScriptShell } from '#/api/auditLog';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { type RemoteCommandResult, Unanswered } from '#/webrtc/channels/toolRequesters';
import { type Outcome, outcomeOfWork } from './outcome';

/** The check of the system files takes this long at most. */
const LONGEST_SCRIPT_MS = 45 * 60_000;

type ScriptRun = {
  /** What whoever waits is told: once they don't any more, that nobody knows. */
  heard: Promise<Outcome<RemoteCommandResult>>;
  /** What has become of it, for the records. */
  end: Promise<Outcome<RemoteCommandResult>>;
};

export function runScript(
  client: BorrowedClient,
  shell: ScriptShell,
  script: string,
  calledOff: AbortSignal,
): ScriptRun {
  const answer = client.runApprovedScript(shell, script, LONGEST_SCRIPT_MS);
  const givenUp = new Promise<never>((_resolve, reject) => {
    const giveUp = () =>
      reject(new Unanswered("Le technicien n'a pas attendu la réponse.", 'late'));
    calledOff.addEventListener('abort', giveUp);
  });
  return {
    heard: outcomeOfWork(() => Promise.race([answer, givenUp])),
    end: outcomeOfWork(() => answer),
  };
}
