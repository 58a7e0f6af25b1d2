// What was typed into a form and neither sent nor cancelled. It waits for the form's next opening, and
// ends with the account of whoever typed it.
import { accountLife } from '#/api/accountLife';

export class UnsentDrafts<Draft> {
  readonly #byAccount = new WeakMap<AbortSignal, Map<string, Partial<Draft>>>();

  #ofUser(): Map<string, Partial<Draft>> {
    const life = accountLife();
    const drafts = this.#byAccount.get(life) ?? new Map<string, Partial<Draft>>();
    this.#byAccount.set(life, drafts);
    return drafts;
  }

  /** The fields that were changed. */
  of(record: string): Partial<Draft> | undefined {
    return this.#ofUser().get(record);
  }

  keep(record: string, fields: Partial<Draft>): void {
    const drafts = this.#ofUser();
    drafts.set(record, { ...drafts.get(record), ...fields });
  }

  drop(record: string): void {
    this.#ofUser().delete(record);
  }
}
