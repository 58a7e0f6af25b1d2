// What was typed into a form and neither sent nor cancelled. It waits for the form's next opening, and
// ends with the account of whoever typed it.
import { accountLife } from '#/api/accountLife';

type Unsent = {
  value: unknown;
  /** What the record held. Once it holds something else, somebody has been there since. */
  replaced: unknown;
};

export class UnsentDrafts<Draft extends object> {
  readonly #byAccount = new WeakMap<AbortSignal, Map<string, Map<string, Unsent>>>();

  #ofUser(): Map<string, Map<string, Unsent>> {
    const life = accountLife();
    const drafts = this.#byAccount.get(life) ?? new Map<string, Map<string, Unsent>>();
    this.#byAccount.set(life, drafts);
    return drafts;
  }

  /** The record with all that was typed over it, whatever it holds now. */
  over(name: string, record: Draft): Draft {
    const unsent = [...(this.#ofUser().get(name) ?? [])];
    return { ...record, ...Object.fromEntries(unsent.map(([field, { value }]) => [field, value])) };
  }

  /** The record as it is now, with what was typed over those of its fields that are as they were then. */
  restore(name: string, record: Draft): Draft {
    const held = new Map<string, unknown>(Object.entries(record));
    const unsent = [...(this.#ofUser().get(name) ?? [])].filter(
      ([field, { replaced }]) => held.get(field) === replaced,
    );
    this.#ofUser().set(name, new Map(unsent));
    return this.over(name, record);
  }

  keep(name: string, before: Draft, fields: Partial<Draft>): void {
    const held = new Map<string, unknown>(Object.entries(before));
    const unsent = this.#ofUser().get(name) ?? new Map<string, Unsent>();
    for (const [field, value] of Object.entries(fields)) {
      const { replaced } = unsent.get(field) ?? { replaced: held.get(field) };
      unsent.set(field, { value, replaced });
    }
    this.#ofUser().set(name, unsent);
  }

  drop(name: string): void {
    this.#ofUser().delete(name);
  }
}
