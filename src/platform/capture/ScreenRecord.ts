// Films and photographs of the phone's own screen, its soft keyboard, and the upkeep of a host.
// Nothing here throws: a missing module and a failure both give the neutral answer.
import { asBoolean, asNumber, asObject, asText } from '#/common/json';
import { agrees, attempt } from '../modules/attempt';
import { nativeModule, onDeviceEvent } from '../modules/nativeModule';

const native = nativeModule('ScreenRecord');

/** What was saved into the phone's gallery. */
type SavedMedia = { uri: string | null; name: string | null };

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

  async setSpeakerphoneOn(on: boolean): Promise<void> {
    await attempt(() => native?.setSpeakerphoneOn(on));
  },

  async setKeepScreenOn(on: boolean): Promise<void> {
    await attempt(() => native?.setKeepScreenOn(on));
  },

  /** A notice that brings the user back to the app once the screen capture has ended. */
  async showResumeNotification(): Promise<void> {
    await attempt(() => native?.showResumeNotification());
  },

  async cancelResumeNotification(): Promise<void> {
    await attempt(() => native?.cancelResumeNotification());
  },

  /** While on, the heartbeat comes about once a second, also in the background. */
  setHostKeepAlive: (on: boolean) => agrees(() => native?.setHostKeepAlive(on)),

  /** Rests the screen capture and keeps the user's consent to it; gives whether it obeyed. */
  setHostCapturePaused: (paused: boolean) => agrees(() => native?.setHostCapturePaused?.(paused)),

  /** Null when the phone can't tell. */
  async isHostCaptureAlive(): Promise<boolean | null> {
    return asBoolean(await attempt(() => native?.isHostCaptureAlive?.())) ?? null;
  },

  onHostHeartbeat(listener: (beat: unknown) => void): { remove(): void } {
    return { remove: native ? onDeviceEvent('ZqrHostHeartbeat', listener) : () => {} };
  },
};
