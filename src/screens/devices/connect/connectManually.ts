// The connect button of the panel: takes the typed ID, and the road that the open field asks for.
import { getApiToken } from '#/api/apiClient';
import { resolveHostLabel } from '../machineNames';
import { manualConnectMode } from './connectForm';
import { connectWithGuestCode } from './connectWithGuestCode';
import { connectWithPassword } from './connectWithPassword';
import type { SessionOpener } from './SessionOpener';

export async function connectManually(opener: SessionOpener): Promise<void> {
  const { machines, ownId } = opener.around;
  const { open, password, guestCode, busy, toolsOnly, ...form } = opener.form.get();
  const hostId = form.hostId.trim();
  if (!hostId || hostId === ownId || busy || !getApiToken()) return;
  const mode = manualConnectMode({
    showGuestCode: open === 'guest',
    guestCode,
    showUnattended: open === 'unattended',
    unattendedPassword: password,
  });
  switch (mode) {
    case 'guest':
      return connectWithGuestCode(opener, { hostId, code: guestCode, toolsOnly });
    case 'unattended':
      return connectWithPassword(opener, { hostId, password, toolsOnly });
    case 'plain':
      opener.open({ hostId, hostName: resolveHostLabel(machines, hostId), toolsOnly });
  }
}
