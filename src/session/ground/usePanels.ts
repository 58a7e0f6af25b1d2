// Which of the session's panels are open. Buttons open them, each panel draws itself while it is, and
// what is not open may still ask for attention by a badge.
import { useState } from 'react';

export type PanelName =
  | 'keyboard'
  | 'more'
  | 'system'
  | 'displays'
  | 'files'
  | 'terminal'
  | 'procMgr'
  | 'scripts'
  | 'install'
  | 'inventory'
  | 'copilot'
  | 'chat'
  | 'summary'
  | 'safety'
  | 'liveStats'
  | 'qualityHud'
  | 'annotate';

/** These lie in the same place above the bottom bar: whichever opens closes the others. */
const SHARING_A_PLACE: readonly PanelName[] = ['keyboard', 'more', 'system', 'displays'];

export type Panels = {
  isOpen: (name: PanelName) => boolean;
  toggle: (name: PanelName, open?: boolean) => void;
  /** Closes whatever lies above the bottom bar. */
  closeDock: () => void;
  badge: (name: PanelName) => number;
  setBadge: (name: PanelName, count: number) => void;
};

export function usePanels(): Panels {
  const [open, setOpen] = useState<ReadonlySet<PanelName>>(new Set());
  const [badges, setBadges] = useState<Partial<Record<PanelName, number>>>({});

  const toggle = (name: PanelName, wanted?: boolean) =>
    setOpen((current) => {
      const next = new Set(current);
      if (wanted ?? !current.has(name)) {
        if (SHARING_A_PLACE.includes(name)) for (const other of SHARING_A_PLACE) next.delete(other);
        next.add(name);
      } else {
        next.delete(name);
      }
      return next;
    });
  return {
    isOpen: (name) => open.has(name),
    toggle,
    closeDock: () =>
      setOpen((current) => new Set([...current].filter((name) => !SHARING_A_PLACE.includes(name)))),
    badge: (name) => badges[name] ?? 0,
    setBadge: (name, count) => setBadges((current) => ({ ...current, [name]: count })),
  };
}
