// A list that the service keeps and a screen shows: loaded when the screen opens, changed before the
// service has answered, and kept as it was when a load fails. Call it in the screen itself, never in a
// part that gives way to a spinner.
import { useEffect, useEffectEvent, useState } from 'react';
import { endsSession, errorForLog } from '#/api/ApiError';
import { useAuth } from '#/auth/AuthProvider';
import { AnswerOrder } from '#/common/AnswerOrder';
import { withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { useSecondTapShield } from '#/ui/SecondTapShield';

// A phone itself waits for ever, and sends few calls at a time: those that wait would hold up the rest.
export const ANSWER_LIMIT_MS = 20_000;

/** "full": a spinner takes the list's place. "inPlace": the list stays in sight. Both tell of a
 * failure. "pull": the user pulled the list down. "quiet": nobody notices, unless it brings news. */
type LoadKind = 'full' | 'inPlace' | 'pull' | 'quiet';

/** May be made again on a list that shows it already. */
export type Change<Item> = (items: readonly Item[]) => readonly Item[];

type Source<Item, Failure> = {
  /** For the log. */
  name: string;
  read: (signal: AbortSignal) => Promise<readonly Item[]>;
  failure: (error: unknown) => Failure;
  /** Gives what to show when a new list takes the place of an old one. */
  merge?: (before: readonly Item[], after: readonly Item[]) => readonly Item[];
};

type Shown<Item, Failure> = {
  items: readonly Item[];
  /** When the list last came, in milliseconds since the epoch; null before it ever has. */
  loadedAt: number | null;
  loading: boolean;
  refreshing: boolean;
  error: Failure | null;
};

export type LoadedList<Item, Failure> = Shown<Item, Failure> & {
  load: (kind: LoadKind) => Promise<void>;
  /** Gives the list as it is now, and shows it. */
  latest: (limitMs: number, caller: AbortSignal) => Promise<readonly Item[]>;
  /** Shows a change at once and has `act` make it; the load that follows shows what came of it. */
  change: (
    change: Change<Item>,
    act: () => Promise<void>,
    after: { failure?: Failure; load: LoadKind },
  ) => Promise<void>;
};

const OPENING = { items: [], loadedAt: null, loading: true, refreshing: false, error: null };
const AT_REST = { loading: false, refreshing: false };

export function without<Item extends { id: string }>(gone: Item): Change<Item> {
  return (items) => items.filter(({ id }) => id !== gone.id);
}

export function useLoadedList<Item, Failure>({
  name,
  read,
  failure,
  merge,
}: Source<Item, Failure>): LoadedList<Item, Failure> {
  const { logout } = useAuth();
  const life = useLifetime();
  const [shown, setShown] = useState<Shown<Item, Failure>>(OPENING);
  // Whoever taps twice to try again would open what comes to that place.
  useSecondTapShield(`${shown.loading} ${shown.error}`);
  const [answers] = useState(() => new AnswerOrder());
  // Under way: for a moment the service may still answer as if they had not been made.
  const [changes] = useState(() => new Set<Change<Item>>());

  const set = (facts: Partial<Shown<Item, Failure>>) => setShown((now) => ({ ...now, ...facts }));

  const show = (asked: number, answer: readonly Item[]) => {
    if (!answers.isNews(asked)) return set(AT_REST);
    answers.put(asked);
    const items = [...changes].reduce((list, change) => change(list), answer);
    const loadedAt = Date.now();
    setShown((now) => ({
      ...AT_REST,
      items: merge ? merge(now.items, items) : items,
      loadedAt,
      error: null,
    }));
  };

  const fail = (kind: LoadKind, error: unknown) => {
    console.warn(`[${name}]`, errorForLog(error));
    if (endsSession(error)) return logout('service');
    if (kind === 'pull' || kind === 'quiet') return set({ refreshing: false });
    set({ loading: false, error: failure(error) });
  };

  const load = async (kind: LoadKind) => {
    // What was done with an item may end after the screen has closed.
    if (life.aborted) return;
    const asked = answers.ask();
    if (kind === 'full') set({ loading: true });
    if (kind === 'pull') set({ refreshing: true });
    await withTimeLimit(ANSWER_LIMIT_MS, read).then(
      (answer) => show(asked, answer),
      (error) => (answers.isNews(asked) ? fail(kind, error) : set(AT_REST)),
    );
  };

  const latest: LoadedList<Item, Failure>['latest'] = async (limitMs, caller) => {
    const asked = answers.ask();
    const answer = await withTimeLimit(limitMs, read, caller);
    show(asked, answer);
    return answer;
  };

  const change: LoadedList<Item, Failure>['change'] = async (edit, act, after) => {
    changes.add(edit);
    setShown((now) => ({ ...now, items: edit(now.items) }));
    await act().catch(() => after.failure && set({ error: after.failure }));
    changes.delete(edit);
    answers.outdate();
    await load(after.load);
  };

  const start = useEffectEvent(() => void load('full'));
  useEffect(() => {
    start();
    return () => answers.outdate();
  }, [answers]);

  return { ...shown, load, latest, change };
}
