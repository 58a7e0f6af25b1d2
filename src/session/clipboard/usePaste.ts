// Puts the text of the phone's clipboard on the remote device's one.
import { getStringAsync } from 'expo-clipboard';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { useSession } from '../ground/SessionContext';
import { clipboardToastKey, type PasteOutcome } from './clipboardNotices';

export function usePaste(): () => Promise<void> {
  const t = useTexts();
  const { client, showToast } = useSession();

  // Turns a failure to read the clipboard into an outcome of its own, so the caller has a toast
  // for it too.
  const paste = async (): Promise<PasteOutcome> => {
    try {
      const value = await getStringAsync();
      const sent = value !== '' && client?.sendClipboard(value) === true;
      // The length is found by elimination: there was text, the channel is open and carries, and
      // still it was refused. Without a working channel the outcome stays an unsent text, which is
      // told as a network error.
      if (value !== '' && !sent && client?.isHidOpen && client.carries())
        return { kind: 'tooLong' };
      return { kind: 'text', value, sent };
    } catch (error) {
      console.warn('[Clipboard]', error);
      return { kind: 'error' };
    }
  };
  return async () => {
    const outcome = await paste();
    const hasLeft = outcome.kind === 'text' && outcome.sent;
    const text = t(clipboardToastKey(outcome), { context: DEVICE_CTX });
    showToast(text, hasLeft ? 'done' : 'problem');
  };
}
