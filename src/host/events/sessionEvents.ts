// What happened during a sharing run, newest first, and the words for it.
import type { TextKey, TextValues } from '#/i18n/i18n';
import type { VideoSource } from '#/webrtc/channels/hidMessages';

type ViewerMode = 'viewOnly' | 'control';

type Happening =
  | {
      kind: 'viewerJoined' | 'viewerLeft';
      viewerId: string;
      /** The e-mail address that the viewer's request carried. */
      label: string | undefined;
      /** Left out for a viewer who would control a phone that can't be controlled. */
      mode: ViewerMode | undefined;
    }
  | { kind: 'shareModeChanged'; shareMode: VideoSource };

export type SessionEvent = Happening & { id: string; at: number };

const SESSION_EVENTS_CAP = 20;

let sequence = 0;

export function makeSessionEvent(fields: Happening, at = Date.now()): SessionEvent {
  sequence += 1;
  return { ...fields, id: `se-${at}-${sequence}`, at };
}

export function pushSessionEvent(
  list: readonly SessionEvent[],
  event: SessionEvent,
): SessionEvent[] {
  return [event, ...list].slice(0, SESSION_EVENTS_CAP);
}

export function sessionEventLabelKey(event: SessionEvent): { key: TextKey; params?: TextValues } {
  if (event.kind === 'shareModeChanged') {
    const isCamera = event.shareMode === 'camera';
    return { key: isCamera ? 'sessionEvents.sourceCamera' : 'sessionEvents.sourceScreen' };
  }
  const joined = event.kind === 'viewerJoined';
  if (!event.label) {
    return { key: joined ? 'sessionEvents.joinedUnknown' : 'sessionEvents.leftUnknown' };
  }
  return {
    key: joined ? 'sessionEvents.joined' : 'sessionEvents.left',
    params: { name: event.label },
  };
}

export function sessionEventModeKey(event: SessionEvent): TextKey | null {
  if (event.kind === 'shareModeChanged' || !event.mode) return null;
  return event.mode === 'viewOnly' ? 'sessionEvents.modeViewOnly' : 'sessionEvents.modeControl';
}

export function formatSessionEventTime(at: number): string {
  const time = new Date(at);
  const parts = [time.getHours(), time.getMinutes()];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
