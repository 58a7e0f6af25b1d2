// The QR reader of the list: it takes one code a time, and only of a machine in the list.
import { useRef, useState } from 'react';
import { translate } from '#/i18n/i18n';
import { askForCamera } from '#/platform/capture/QrCamera';
import { showDialog } from '#/ui/dialogs/dialogs';
import { parseQrConnectPayload } from './connectCodes';
import { connectListed } from './connectListed';
import type { SessionOpener } from './SessionOpener';

export function useQrReader(opener: SessionOpener) {
  const [isOpen, setOpen] = useState(false);
  // The camera tells of a code again and again until it has gone.
  const taken = useRef(false);

  const open = async () => {
    taken.current = false;
    if (await askForCamera()) setOpen(true);
    else {
      showDialog({
        title: translate('devices.qrPermTitle'),
        message: translate('devices.qrPermBody'),
        until: opener.life,
      });
    }
  };

  const read = (text: string) => {
    const clientId = parseQrConnectPayload(text);
    if (taken.current || !clientId) return;
    taken.current = true;
    setOpen(false);
    connectScanned(opener, clientId);
  };

  return { isOpen, open: () => void open(), close: () => setOpen(false), read };
}

function connectScanned(opener: SessionOpener, clientId: string): void {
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
