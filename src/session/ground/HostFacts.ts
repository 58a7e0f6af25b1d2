// What the remote device has said of itself. The session screen hears it with `useHostFactsOf` and hands
// it to `SessionDuties`; everything inside that asks `useHostFacts`.
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { together } from '#/webrtc/CallbackSlots';
import type { HostPlatform, RemoteAccount, RemoteDisplay } from '#/webrtc/channels/hidMessages';
import { type HostAnnouncements, NO_ANNOUNCEMENTS } from './hostAnnouncements';
import { initialAccountSelection } from './offeredAccounts';
import { useToldState } from './useToldState';

/** Each connection tells it anew. */
type Passing = {
  torchOn: boolean;
  torchAvailable: boolean;
  /** Null until a phone host has said whether it can be controlled. */
  controlAvailable: boolean | null;
  /** It can't be, and nobody there can change that. */
  neverControlled: boolean;
  /** The picture is a phone's camera. */
  cameraSource: boolean;
  /** The host answers from its sign-in screen. */
  preloginLocked: boolean;
  /** The remote session was locked: its sign-in screen takes over, or somebody there must unlock it. */
  lockHandoff: 'switching' | 'info' | null;
};

type Lasting = HostAnnouncements & {
  /** Null until the host has told it. */
  platform: HostPlatform | null;
  displays: readonly RemoteDisplay[];
  activeDisplayId: number;
  /** Whom the sign-in screen offers, the one to sign in as ("" for none), and whose session is locked. */
  accounts: readonly RemoteAccount[];
  selectedAccount: string;
  lockedUser: RemoteAccount | null;
};

export type HostFacts = Passing &
  Lasting & {
    showDisplay: (id: number) => void;
    selectAccount: (username: string) => void;
  };

const NOTHING_PASSING: Passing = {
  torchOn: false,
  torchAvailable: false,
  controlAvailable: null,
  neverControlled: false,
  cameraSource: false,
  preloginLocked: false,
  lockHandoff: null,
};

const NOTHING_LASTING: Lasting = {
  ...NO_ANNOUNCEMENTS,
  platform: null,
  displays: [],
  activeDisplayId: 0,
  accounts: [],
  selectedAccount: '',
  lockedUser: null,
};

/** Hosts repeat themselves, and what is known already must not draw the whole screen again. */
function withNews(known: Lasting, news: Partial<Lasting>): Lasting {
  const next = { ...known, ...news };
  return JSON.stringify(next) === JSON.stringify(known) ? known : next;
}

/** For the session screen alone, above the effect in which it connects. */
export function useHostFactsOf(client: BorrowedClient | null, hidOpen: boolean): HostFacts {
  const [passing, tellPassing] = useToldState(hidOpen, NOTHING_PASSING);
  const [lasting, setLasting] = useState(NOTHING_LASTING);
  /** What the viewer wants to look at, and whether this connection has been asked for it. */
  const chosenDisplay = useRef<{ id: number; isAsked: boolean } | null>(null);

  useEffect(() => {
    if (!client) return;
    // The platform is told before all else, and has no callback of its own.
    const keep = (news: Partial<Lasting>) =>
      setLasting((known) =>
        withNews(known, { ...news, platform: client.getHostPlatform() ?? null }),
      );
    const now = (news: Partial<Passing>) => {
      keep({});
      tellPassing((known) => ({ ...known, ...news }));
    };
    let lockWasTold = false;

    return together(
      client.onVideoSource.listen((source) => now({ cameraSource: source === 'camera' })),
      client.onControlState.listen((controlAvailable, isForGood) =>
        now({ controlAvailable, neverControlled: !controlAvailable && isForGood === true }),
      ),
      client.onTorchState.listen((torchOn, torchAvailable) => now({ torchOn, torchAvailable })),
      client.onRebootCapable.listen((rebootCapable) => keep({ rebootCapable })),
      client.onHostAutoAccept.listen((hostAutoAccept) => keep({ hostAutoAccept })),
      client.onHostAutoLogin.listen((hostAutoLogin) => keep({ hostAutoLogin })),
      client.onDisplays.listen((displays, activeDisplayId) => {
        keep({ displays, activeDisplayId });
        // A new connection begins with the first display, and the chosen one may be gone.
        const chosen = chosenDisplay.current;
        if (!chosen || chosen.isAsked || !displays.some(({ id }) => id === chosen.id)) return;
        chosen.isAsked = true;
        client.selectDisplay(chosen.id);
        keep({ activeDisplayId: chosen.id });
      }),
      client.onPreloginHost.listen(() => now({ preloginLocked: true, lockHandoff: null })),
      client.onPreloginLockedUser.listen((lockedUser) => keep({ lockedUser })),
      client.onPreloginAccounts.listen((accounts, preselect) =>
        setLasting((known) => ({
          ...known,
          accounts,
          selectedAccount: initialAccountSelection(accounts, preselect, known.selectedAccount),
        })),
      ),
      // Hosts repeat it; once is enough to know.
      client.onSessionLocked.listen((preloginAvailable) => {
        if (!lockWasTold) now({ lockHandoff: preloginAvailable ? 'switching' : 'info' });
        lockWasTold = true;
      }),
    );
  }, [client, tellPassing]);

  useEffect(() => {
    if (!hidOpen) return;
    if (chosenDisplay.current) chosenDisplay.current.isAsked = false;
    client?.requestDisplays();
  }, [client, hidOpen]);

  return {
    ...passing,
    ...lasting,
    showDisplay: (id) => {
      client?.selectDisplay(id);
      chosenDisplay.current = { id, isAsked: true };
      setLasting((known) => ({ ...known, activeDisplayId: id }));
    },
    selectAccount: (username) => setLasting((known) => ({ ...known, selectedAccount: username })),
  };
}

/** Filled by `SessionDuties` alone: `<SessionDuties facts={facts}>`. */
export const FactsContext = createContext<HostFacts | null>(null);

export function useHostFacts(): HostFacts {
  const facts = useContext(FactsContext);
  if (!facts) throw new Error('useHostFacts must be used within a session screen');
  return facts;
}
