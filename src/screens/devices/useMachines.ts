// The account's machines: loaded when the screen opens, and kept fresh while the app is in front.
import { useEffect, useEffectEvent, useState } from 'react';
import { ApiError, endsSession, errorForLog } from '#/api/ApiError';
import { apiGetDevices, type MachineRecord } from '#/api/machines';
import { useAuth } from '#/auth/AuthProvider';
import { AnswerOrder } from '#/common/AnswerOrder';
import { Timer } from '#/common/Timer';
import { withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { keepUnchanged } from './rules/keepUnchanged';
import { msUntilLocalGraceOver, withoutLocallyEndedBadge } from './rules/localSessionEnd';

const REFRESH_EVERY_MS = 8000;
// A phone itself waits for ever, and sends few calls at a time: those that wait would hold up the rest.
const ANSWER_LIMIT_MS = 20_000;
// The service's word on sessions is asked for a moment after it counts again.
const AFTER_GRACE_MS = 300;

/** "full": the user waits for it. "pull": the user pulled the list down. "quiet": nobody notices,
 * unless it brings something new. */
type LoadKind = 'full' | 'pull' | 'quiet';

export type LoadError = 'devices.errLoad' | 'devices.errLoadServer';

type MachineList = {
  machines: readonly MachineRecord[];
  /** When the list last came, in milliseconds since the epoch; null before it ever has. */
  loadedAt: number | null;
  loading: boolean;
  refreshing: boolean;
  error: LoadError | null;
};

const OPENING: MachineList = {
  machines: [],
  loadedAt: null,
  loading: true,
  refreshing: false,
  error: null,
};

export function useMachines() {
  const { logout } = useAuth();
  const life = useLifetime();
  const [list, setList] = useState(OPENING);
  const [answers] = useState(() => new AnswerOrder());
  // Being removed: the service may still list them for a moment.
  const [leaving] = useState(() => new Set<string>());

  const change = (changes: Partial<MachineList>) => setList((now) => ({ ...now, ...changes }));

  const show = (machines: readonly MachineRecord[]) =>
    setList((before) => ({
      machines: keepUnchanged(before.machines, machines),
      loadedAt: Date.now(),
      loading: false,
      refreshing: false,
      error: null,
    }));

  const fail = (kind: LoadKind, error: unknown) => {
    console.warn('[devices]', errorForLog(error));
    if (endsSession(error)) return logout();
    if (kind !== 'full') return change({ refreshing: false });
    const answered = error instanceof ApiError;
    change({ loading: false, error: answered ? 'devices.errLoadServer' : 'devices.errLoad' });
  };

  const load = async (kind: LoadKind) => {
    // What was done with a machine may end after the screen has closed.
    if (life.aborted) return;
    const asked = answers.ask();
    if (kind === 'full') change({ loading: true });
    if (kind === 'pull') change({ refreshing: true });
    await withTimeLimit(ANSWER_LIMIT_MS, apiGetDevices).then(
      (machines) => {
        if (!answers.isNews(asked)) return change({ loading: false, refreshing: false });
        answers.put(asked);
        show(withoutLocallyEndedBadge(machines).filter(({ id }) => !leaving.has(id)));
      },
      (error) => {
        if (answers.isNews(asked)) return fail(kind, error);
        change({ loading: false, refreshing: false });
      },
    );
  };

  /** Takes a machine from the list at once, and brings it back if `act` fails. */
  const remove = async ({ id }: MachineRecord, act: () => Promise<void>) => {
    leaving.add(id);
    setList((now) => ({
      ...now,
      machines: now.machines.filter((machine) => machine.id !== id),
    }));
    await act().catch(() => change({ error: 'devices.errLoad' }));
    leaving.delete(id);
    answers.outdate();
    await load('quiet');
  };

  const start = useEffectEvent(() => void load('full'));
  const refresh = useEffectEvent(() => void load('quiet'));
  useEffect(() => {
    const everyFew = new Timer();
    const afterGrace = new Timer();
    const keepFresh = () => everyFew.repeat(REFRESH_EVERY_MS, () => refresh());

    start();
    const grace = msUntilLocalGraceOver();
    if (grace > 0) afterGrace.start(grace + AFTER_GRACE_MS, () => refresh());
    if (isAppActive()) keepFresh();
    const stopWatching = onAppActiveChange((active) => {
      if (!active) return everyFew.stop();
      refresh();
      keepFresh();
    });
    return () => {
      stopWatching();
      everyFew.stop();
      afterGrace.stop();
      answers.outdate();
    };
  }, [answers]);

  return {
    ...list,
    retry: () => void load('full'),
    pull: () => void load('pull'),
    refresh: () => load('quiet'),
    remove,
  };
}
