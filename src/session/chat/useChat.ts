// The session's conversation with the person at the remote device. It lasts as long as the screen, and
// counts what came while nobody looked.
import { useEffect, useEffectEvent, useState } from 'react';
import { useSession } from '../ground/SessionContext';

export type ChatEntry = {
  id: number;
  from: 'me' | 'remote';
  text: string;
  /** In milliseconds: when it left, or when it arrived. */
  ts: number;
};

export type Chat = {
  entries: readonly ChatEntry[];
  draft: string;
  /** The draft could not be sent, and is still there. */
  isUnsent: boolean;
  write: (draft: string) => void;
  send: () => void;
};

export function useChat(): Chat {
  const { client, panels } = useSession();
  const [entries, setEntries] = useState<readonly ChatEntry[]>([]);
  const [seen, setSeen] = useState(0);
  const [draft, setDraft] = useState('');
  const [isUnsent, setUnsent] = useState(false);

  const add = (from: ChatEntry['from'], text: string) =>
    setEntries((known) => [...known, { id: known.length + 1, from, text, ts: Date.now() }]);
  const receive = useEffectEvent((text: string) => add('remote', text));
  useEffect(() => client?.onChatMessage.listen((text) => receive(text)), [client]);

  if (panels.isOpen('chat') && seen < entries.length) setSeen(entries.length);
  const unread = entries.slice(seen).filter(({ from }) => from === 'remote').length;
  const showUnread = useEffectEvent((count: number) => panels.setBadge('chat', count));
  useEffect(() => showUnread(unread), [unread]);

  return {
    entries,
    draft,
    isUnsent,
    write: (text) => {
      setDraft(text);
      setUnsent(false);
    },
    send: () => {
      const text = draft.trim();
      if (!text) return;
      const hasLeft = client?.sendChat(text) ?? false;
      setUnsent(!hasLeft);
      if (!hasLeft) return;
      add('me', text);
      setDraft('');
    },
  };
}
