// Opens the QR scanner, and closes it at the first code that counts.
import { useRef, useState } from 'react';
import { useLifetime } from '#/common/useLifetime';
import { translate } from '#/i18n/i18n';
import { askForCamera } from '#/platform/capture/QrCamera';
import { showDialog } from '#/ui/dialogs/dialogs';

/** `parse` gives null for a text that is passed over. */
export function useQrScanner(parse: (text: string) => string | null, take: (code: string) => void) {
  const until = useLifetime();
  const [isOpen, setOpen] = useState(false);
  // The camera tells of a code again and again until it has gone.
  const taken = useRef(false);

  const open = async () => {
    taken.current = false;
    if (await askForCamera()) return setOpen(true);
    showDialog({
      title: translate('devices.qrPermTitle'),
      message: translate('devices.qrPermBody'),
      until,
    });
  };

  const read = (text: string) => {
    const code = parse(text);
    if (taken.current || !code) return;
    taken.current = true;
    setOpen(false);
    take(code);
  };

  return { isOpen, open: () => void open(), close: () => setOpen(false), read };
}
