// What was typed into the form of a record and neither saved nor cancelled. It waits for the form's next
// opening, and ends with the account of whoever typed it.
import { accountLife } from '#/api/accountLife';
import { Store } from '#/common/Store';

export type Fields = Readonly<Record<string, string>>;

/** A record in its form; without one, the form makes a new one. */
export type Form<Stored, Filled extends Fields> = { record: Stored | null; fields: Filled };

export type Edit<Stored, Filled extends Fields> = {
  /** The record over which it was typed. */
  base: Form<Stored, Filled>;
  mine: Fields;
  /** Somebody has typed since the form opened. From then on what it shows counts, whatever a list brings. */
  isUnderFingers: boolean;
  /** What saves have sent and nobody has confirmed. Each may have arrived all the same. */
  sent: readonly Fields[];
  /** A new record is none of these, which were listed before it was sent. Null if no list had come. */
  listedBefore: readonly string[] | null;
};

/** What two people make of one text. Theirs began with one of `befores`. */
export type Merge = (befores: readonly string[], mine: string, theirs: string) => string;

/** What a kind of record knows of its fields. */
export type Rules = {
  /** Those in which both texts are kept when two people write. */
  merges?: Readonly<Record<string, Merge>>;
  /** One that the service never changes: another choice makes another record. */
  lasting?: string;
};

export function editOf<Stored, Filled extends Fields>(
  base: Form<Stored, Filled>,
): Edit<Stored, Filled> {
  return { base, mine: {}, isUnderFingers: false, sent: [], listedBefore: null };
}

/** What the form shows. */
export function shown<Stored, Filled extends Fields>({ base, mine }: Edit<Stored, Filled>) {
  return { ...base, fields: { ...base.fields, ...mine } };
}

/** An edit as it goes out. */
export function sending<Stored extends { id: string }, Filled extends Fields>(
  edit: Edit<Stored, Filled>,
  /** The fields as the service will give them back. */
  stored: Filled,
  list: readonly Form<Stored, Filled>[] | null,
): Edit<Stored, Filled> {
  const mine = Object.fromEntries(Object.keys(edit.mine).map((name) => [name, stored[name] ?? '']));
  const listed = list?.flatMap(({ record }) => record?.id ?? []) ?? null;
  return {
    ...edit,
    mine,
    sent: [...edit.sent, mine],
    listedBefore: edit.listedBefore ?? listed,
  };
}

/** An edit over its record as the list has it now. What a colleague has changed counts, unless somebody has
 * typed since the form opened. Null for a new record that turns out to be made, with all that was typed,
 * although no answer came. */
export function follow<Stored extends { id: string }, Filled extends Fields>(
  edit: Edit<Stored, Filled>,
  list: readonly Form<Stored, Filled>[],
  { merges = {}, lasting }: Rules,
): Edit<Stored, Filled> | null {
  const { base, isUnderFingers, sent, listedBefore } = edit;
  const { record: known } = base;
  const wasMade = ({ record, fields }: Form<Stored, Filled>) =>
    record !== null &&
    listedBefore?.includes(record.id) === false &&
    (!lasting || fields[lasting] === shown(edit).fields[lasting]) &&
    sent.some((texts) =>
      Object.entries({ ...base.fields, ...texts }).every(
        // A colleague may have written in it since.
        ([name, text]) => name in merges || fields[name] === text,
      ),
    );
  const theirs = list.find(known ? ({ record }) => record?.id === known.id : wasMade);
  if (!theirs) return edit;

  const mine = Object.entries(edit.mine).flatMap(([name, own]): [string, string][] => {
    const now = theirs.fields[name] ?? '';
    const befores = [base.fields, ...sent].flatMap((fields) => fields[name] ?? []);
    if (befores.includes(now)) return [[name, own]];
    // A colleague has been there.
    const merge = merges[name];
    if (merge) return [[name, merge(befores, own, now)]];
    return isUnderFingers && own !== base.fields[name] ? [[name, own]] : [];
  });
  const isStored = mine.every(([name, text]) => theirs.fields[name] === text);
  return known || !isStored ? { ...edit, base: theirs, mine: Object.fromEntries(mine) } : null;
}

export class UnsentEdits<Stored, Filled extends Fields> extends Store<
  ReadonlyMap<string, Edit<Stored, Filled>>
> {
  readonly #clear = () => this.set(new Map());

  constructor() {
    super(new Map());
  }

  put(name: string, edit: Edit<Stored, Filled> | null): void {
    accountLife().addEventListener('abort', this.#clear);
    const others = [...this.get()].filter(([one]) => one !== name);
    this.set(new Map(edit ? [...others, [name, edit]] : others));
  }
}
