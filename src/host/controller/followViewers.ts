// Keeps what the screens say of the viewers true: who is in, with which rights, and under which code.
import { fetchPublicBranding } from '#/api/organizations';
import type { RunContext } from '../engine/RunContext';
import { sessionEventNotifier } from '../events/SessionEventNotifier';
import { makeSessionEvent, pushSessionEvent } from '../events/sessionEvents';
import type { ConnectedViewer } from '../ground/hostState';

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
  const show = (viewers: readonly ConnectedViewer[]) => {
    const guestBranding = viewers.find(({ branding }) => branding)?.branding ?? null;
    publish({ viewers, guestBranding });
  };
  /** An organisation lends its name to its own technician alone. */
  const brand = async (viewer: ConnectedViewer, orgId: string) => {
    const branding = await fetchPublicBranding(orgId);
    const { viewers } = values();
    if (branding) show(viewers.map((one) => (one === viewer ? { ...viewer, branding } : one)));
  };
  host.onViewersChanged(recount);
  host.onViewOnly((viewerId, on) => {
    console.log(`[view_only] viewer=${viewerId} on=${on}`);
    recount();
  });
  host.onPermLevel((viewerId, level) => {
    console.log(`[perm_level] viewer=${viewerId} level=${level}`);
    recount();
  });

  host.onViewerEvent(({ kind, viewerId, requesterEmail, brandingOrgId, mode }) => {
    const joined = kind === 'joined';
    const viewer = { viewerId, label: requesterEmail ?? undefined };
    const event = makeSessionEvent({
      ...viewer,
      mode: mode === 'viewOnly' || host.isControllable() ? mode : undefined,
      kind: joined ? 'viewerJoined' : 'viewerLeft',
    });
    const others = without(viewerId, values().viewers);
    show(joined ? [...others, viewer] : others);
    publish({ sessionEvents: pushSessionEvent(values().sessionEvents, event) });
    if (joined && isGuest && brandingOrgId) void brand(viewer, brandingOrgId);
    sessionEventNotifier.notify(event);
  });

  host.onSafetyCode(({ viewerId, code, requesterEmail }) => {
    const others = without(viewerId, values().hostSafetyCodes);
    const shown = code ? [{ viewerId, code, requesterEmail: requesterEmail ?? undefined }] : [];
    publish({ hostSafetyCodes: [...others, ...shown] });
  });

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
