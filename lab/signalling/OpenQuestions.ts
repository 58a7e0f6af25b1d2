// About whom hosts may still be asking their users. A phone's refusal names only an account, and a
// phone doesn't hear that a viewer has left: its question stays open, and takes its own refusal.

type Asked = { deviceId: string; viewerId: string; accountId: string | null };

/** A host gives up after 30 seconds; one that says nothing even then has dropped the question. */
const LONGEST_MS = 40_000;

export class OpenQuestions {
  #open: (Asked & { since: number })[] = [];

  /** A viewer that asks again keeps its place. */
  open({ deviceId, viewerId, accountId }: Asked): void {
    const earlier = this.#at(deviceId).find((question) => question.viewerId === viewerId);
    if (earlier?.accountId === accountId) return;
    this.close(deviceId, viewerId);
    this.#open.push({ deviceId, viewerId, accountId, since: Date.now() });
  }

  /** The viewer of this account who has waited longest. */
  oldest(deviceId: string | null, accountId: string | null): string | undefined {
    return this.#at(deviceId).find((question) => question.accountId === accountId)?.viewerId;
  }

  close(deviceId: string | null, viewerId: string | undefined): void {
    this.#open = this.#open.filter((q) => q.deviceId !== deviceId || q.viewerId !== viewerId);
  }

  closeAll(deviceId: string): void {
    this.#open = this.#open.filter((question) => question.deviceId !== deviceId);
  }

  #at(deviceId: string | null): Asked[] {
    this.#open = this.#open.filter(({ since }) => Date.now() - since < LONGEST_MS);
    return this.#open.filter((question) => question.deviceId === deviceId);
  }
}
