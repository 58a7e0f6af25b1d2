// Keeps what the screens say of the viewers true: who is in, with which rights, and under which code.
import { fetchPublicBranding } from '#/api/organizations';
import { Epoch } from '#/common/Epoch';
import { sessionEventNotifier } from '../events/SessionEventNotifier';
import { makeSessionEvent, pushSessionEvent } from '../events/sessionEvents';
import type { RunContext } from './RunContext';

type Given = {
  isGuest: boolean;
  /** Called once a change of the viewers, or of their rights, has been published. */
  onChange: () => void;
};

export function followViewers(run: RunContext, { isGuest, onChange }: Given): void {
  const { host, values, publish } = run;

  const recount = () => {
    publish({
      viewerCount: host.viewerCount(),
      viewOnlyCount: host.viewOnlyViewers().length,
      restrictedCount: host.noFilesClipboardViewers().length,
    });
    onChange();
  };
  // An organisation lends its name to nobody who comes after its technician has gone, or never came.
  const visit = new Epoch();
  const forgetBranding = () => {
    visit.end();
    publish({ guestBranding: null });
  };
  host.onViewersChanged((count) => {
    if (count === 0) forgetBranding();
    recount();
  });
  host.onViewOnly((viewerId, on) => {
    console.log(`[view_only] viewer=${viewerId} on=${on}`);
    recount();
  });
  host.onPermLevel((viewerId, level) => {
    console.log(`[perm_level] viewer=${viewerId} level=${level}`);
    recount();
  });

  host.onViewerEvent(({ kind, viewerId, requesterEmail, mode }) => {
    const joined = kind === 'joined';
    const viewer = { viewerId, label: requesterEmail ?? undefined };
    const event = makeSessionEvent({
      ...viewer,
      mode,
      kind: joined ? 'viewerJoined' : 'viewerLeft',
    });
    const others = without(viewerId, values().viewers);
    publish({
      viewers: joined ? [...others, viewer] : others,
      sessionEvents: pushSessionEvent(values().sessionEvents, event),
    });
    sessionEventNotifier.notify(event);
  });

  host.onSafetyCode(({ viewerId, code, requesterEmail }) => {
    const others = without(viewerId, values().hostSafetyCodes);
    const shown = code ? [{ viewerId, code, requesterEmail: requesterEmail ?? undefined }] : [];
    publish({ hostSafetyCodes: [...others, ...shown] });
  });

  if (isGuest) {
    host.onIncomingRequest(async ({ guest, brandingOrgId }) => {
      if (!guest) return;
      if (host.viewerCount() === 0) forgetBranding();
      const isSameVisit = visit.watch();
      const guestBranding = brandingOrgId && (await fetchPublicBranding(brandingOrgId));
      if (guestBranding && isSameVisit()) publish({ guestBranding });
    });
  }

  host.onRemoteAudioStream((viewerId, stream) => {
    console.log('[HOST] piste micro viewer', viewerId, stream ? 'reçue' : 'libérée');
  });
  host.onMicState((viewerId, open) => {
    console.log('[HOST] micro viewer', viewerId, open ? 'OUVERT' : 'coupé');
  });
}

function without<Entry extends { viewerId: string }>(viewerId: string, list: readonly Entry[]) {
  return list.filter((entry) => entry.viewerId !== viewerId);
}
