// The image that was last copied on the remote computer, until it is saved or put away.
import { useEffect, useEffectEvent, useState } from 'react';
import { exportReceivedFile } from '#/files/phone/receivedFiles';
import { ensureMediaPermission } from '#/files/phone/receiveTargets';
import { useTexts } from '#/i18n/i18n';
import { useSession } from '../ground/SessionContext';
import { isFilesBlocked } from '../posture/posture';
import { imageAfterSave } from './clipboardNotices';

const SAVED_TEXTS = {
  gallery: 'session.clipImageSaved',
  downloads: 'files.savedDownloads',
  app: 'files.savedInApp',
} as const;

type Image = Uint8Array<ArrayBuffer>;

type ClipboardImage = {
  png: Image | null;
  save: () => Promise<void>;
  close: () => void;
};

export function useClipboardImage(): ClipboardImage {
  const t = useTexts();
  const session = useSession();
  const { client, showToast } = session;
  const [png, setPng] = useState<Image | null>(null);
  // Asks about the block when an image arrives, with the session as it is then, and without
  // listening anew. A blocked image is dropped, not held back until the block is lifted.
  const take = useEffectEvent((image: Image) => {
    if (!isFilesBlocked(session)) setPng(image);
  });
  useEffect(() => client?.onClipboardImage.listen((image) => take(image)), [client]);

  const save = async () => {
    if (!png) return;
    await ensureMediaPermission();
    // A failed export becomes null, so that the steps below run either way and the viewer is told.
    const saved = await exportReceivedFile(png, `clipboard_${Date.now()}.png`).catch((error) => {
      console.warn('[ClipboardImage]', error);
      return null;
    });
    // Here png is the image this save began with, while shown is the current one. Comparing them
    // keeps an image that arrived during the export.
    setPng((shown) => imageAfterSave(shown, png, saved !== null));
    if (saved) showToast(t(SAVED_TEXTS[saved.location]));
    else showToast(t('session.clipImageSaveError'), 'problem');
  };
  return { png, save, close: () => setPng(null) };
}
