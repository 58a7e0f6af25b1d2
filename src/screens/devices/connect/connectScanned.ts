// A scanned code leads to a session only with a machine of the list.
import { translate } from '#/i18n/i18n';
import { showDialog } from '#/ui/dialogs/dialogs';
import { connectListed } from './connectListed';
import type { SessionOpener } from './SessionOpener';

export function connectScanned(opener: SessionOpener, clientId: string): void {
  const { machines, ownId } = opener.around;
  const machine = machines.find((candidate) => candidate.clientId === clientId);
  if (clientId === ownId) {
    showDialog({
      title: translate('devices.qrSelfTitle'),
      message: translate('devices.qrSelfBody'),
      until: opener.life,
    });
  } else if (!machine) {
    showDialog({
      title: translate('devices.qrUnknownTitle'),
      message: translate('devices.qrUnknownBody'),
      until: opener.life,
    });
  } else {
    connectListed(opener, machine);
  }
}
