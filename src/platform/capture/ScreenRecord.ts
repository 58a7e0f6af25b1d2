// Films and photographs of the phone's own screen, and its soft keyboard. Nothing here throws: a
// missing module and a failure both give the neutral answer.
import { asNumber, asObject, asText } from '#/common/json';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('ScreenRecord');

/** What was saved into the phone's gallery. */
export type SavedMedia = { uri: string | null; name: string | null };

async function attempt<Answer>(call: () => Promise<Answer> | undefined) {
  try {
    return await call();
  } catch {
    return undefined;
  }
}

function readSaved(answer: unknown): SavedMedia | null {
  const saved = asObject(answer);
  const uri = asText(saved?.uri) ?? null;
  const name = asText(saved?.name) ?? null;
  return uri === null && name === null ? null : { uri, name };
}

export const ScreenRecord = {
  isAvailable: native !== null,

  /** Gives whether a recording runs now. */
  async start(): Promise<boolean> {
    const answer = await attempt(() => native?.startRecording());
    return asObject(answer)?.recording === true;
  },

  async stop(): Promise<SavedMedia | null> {
    return readSaved(await attempt(() => native?.stopRecording()));
  },

  async screenshot(): Promise<SavedMedia | null> {
    return readSaved(await attempt(() => native?.captureScreenshot()));
  },

  /** While on, the soft keyboard lies over the window instead of making it smaller. */
  async setKeyboardOverlay(on: boolean): Promise<void> {
    await attempt(() => native?.setSoftInputAdjustNothing(on));
  },

  async forceShowKeyboard(): Promise<void> {
    await attempt(() => native?.forceShowKeyboard());
  },

  async forceHideKeyboard(): Promise<void> {
    await attempt(() => native?.forceHideKeyboard());
  },

  /** In view points; 0 while the soft keyboard is closed or doesn't tell. */
  async getImeInsetHeight(): Promise<number> {
    const height = asNumber(await attempt(() => native?.getImeInsetHeight()));
    return Math.max(0, height ?? 0);
  },
};
