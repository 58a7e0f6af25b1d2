// The account's logins while their sheet is open: loaded, kept fresh, and ended one by one.
import { useEffect, useState } from 'react';
import { type AuthSession, apiListSessions, apiRevokeSession } from '#/api/account';
import { accountLife } from '#/api/accountLife';
import { useAuth } from '#/auth/AuthProvider';
import { AnswerOrder } from '#/common/AnswerOrder';
import { useLifetime } from '#/common/useLifetime';
import { translate } from '#/i18n/i18n';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { showDialog } from '#/ui/dialogs/dialogs';

const SESSIONS_REFRESH_MS = 10_000;

/**
 * One value holds either the state or the rows, so a list cannot be there together with a failure.
 */
type Listing = 'loading' | 'failed' | readonly AuthSession[];

export type Logins = ReturnType<typeof useLogins>;

export function useLogins() {
  const { logout } = useAuth();
  const until = useLifetime();
  // Opening and refreshing share this order: each asks for a mark before its request and puts it
  // only if the answer is still news, so a slow older list does not overwrite a newer one.
  const [answers] = useState(() => new AnswerOrder());
  const [isOpen, setOpen] = useState(false);
  const [listing, setListing] = useState<Listing>('loading');
  const [confirmingId, setConfirmingId] = useState<string | null>(null);
  const [revokingIds, setRevokingIds] = useState<readonly string[]>([]);
  // A list that was asked for before a login ended may still name it.
  const [endedIds, setEndedIds] = useState<readonly string[]>([]);

  // Ended logins are filtered out at each render, so it does not matter which answer the list came
  // from.
  const logins =
    typeof listing === 'string' ? [] : listing.filter(({ id }) => !endedIds.includes(id));
  // Rows must not move under a finger that is about to end one.
  const standsStill = logins.some(({ id }) => id === confirmingId || revokingIds.includes(id));

  // A question or a running request tears the timer down. Afterwards it starts afresh, so the next
  // tick is a full ten seconds away.
  useEffect(() => {
    if (!isOpen || standsStill) return;
    const watch = new AbortController();
    const refresh = async () => {
      if (!isAppActive()) return;
      const load = answers.ask();
      // A failed refresh changes nothing on screen: a list already shown is better than an error
      // in its place.
      const fresh = await apiListSessions().catch(() => null);
      if (!fresh || watch.signal.aborted || !answers.isNews(load)) return;
      answers.put(load);
      setListing(fresh);
    };
    const timer = setInterval(refresh, SESSIONS_REFRESH_MS);
    const stopListening = onAppActiveChange((isActive) => isActive && void refresh());
    return () => {
      // The request itself runs on, as it is not given the signal; only its answer is dropped.
      watch.abort();
      clearInterval(timer);
      stopListening();
    };
  }, [isOpen, standsStill, answers]);

  const open = async () => {
    setOpen(true);
    setListing('loading');
    answers.outdate();
    const load = answers.ask();
    const first = await apiListSessions().catch((): Listing => 'failed');
    if (!answers.isNews(load)) return;
    answers.put(load);
    setListing(first);
  };

  const revoke = async ({ id, isCurrent }: AuthSession) => {
    // Taken before the wait, so that a sign-out during the request is noticed and logout is not
    // called for it again.
    const life = accountLife();
    // Both updates come before the wait, so the list goes from asking to ending without a moment
    // in which it may refresh.
    setConfirmingId(null);
    setRevokingIds((ids) => [...ids, id]);
    const isEnded = await apiRevokeSession(id).then(
      () => true,
      () => false,
    );
    // Done on success and failure alike; after a failure the button comes back for another try.
    setRevokingIds((ids) => ids.filter((other) => other !== id));
    if (!isEnded) {
      const title = translate('sessions.modalTitle');
      showDialog({ title, message: translate('sessions.revokeError'), until });
    } else if (!isCurrent) {
      setEndedIds((ids) => [...ids, id]);
    } else if (!life.aborted) {
      setOpen(false);
      await logout();
    }
  };

  return {
    isOpen,
    state: typeof listing === 'string' ? listing : 'listed',
    logins,
    confirmingId,
    revokingIds,
    open: () => void open(),
    close: () => setOpen(false),
    askToRevoke: setConfirmingId,
    revoke: (login: AuthSession) => void revoke(login),
  };
}
