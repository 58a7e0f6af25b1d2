// Films and photographs the session as the viewer sees it, into the phone's gallery.
import { useEffect, useRef, useState } from 'react';
import { useLifetime } from '#/common/useLifetime';
import { useTexts } from '#/i18n/i18n';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { useSettings } from '#/settings/SettingsProvider';
import { ensureFullScreenCaptureHint } from '#/ui/dialogs/fullScreenCaptureHint';
import { useSession } from '../ground/SessionContext';
import { shouldBlockCapture } from '../posture/posture';

export type Recorder = {
  isAvailable: boolean;
  /** The viewer may not keep what it sees. */
  isBlocked: boolean;
  /**
   * True only after the system has answered that filming began, not from the tap on.
   */
  isRecording: boolean;
  toggle: () => void;
  takeScreenshot: () => void;
};

/**
 * The viewer's permission bounds a recording: when it ends, or the component goes, the cleanup
 * stops what runs, and start itself stops what begins too late.
 */
export function useRecorder(): Recorder {
  const t = useTexts();
  const { settings, updateSettings } = useSettings();
  const session = useSession();
  const { showToast, hideToast } = session;
  const [isRecording, setRecording] = useState(false);
  // A ref, because a second tap may come before the next drawing and must see the value at once.
  const isBusy = useRef(false);
  // View-only blocks capture just as the restriction on files does.
  const isBlocked = shouldBlockCapture(session);
  // Read after each wait in start, since the isBlocked of that drawing may be out of date by then.
  const allowedTime = useLifetime(isBlocked);

  useEffect(() => {
    if (isBlocked) return;
    // Runs when capture becomes blocked and on unmount, and stops without asking whether a
    // recording is running.
    return () => {
      setRecording(false);
      void ScreenRecord.stop();
    };
  }, [isBlocked]);

  const start = async () => {
    // It would be the first thing on the film.
    hideToast();
    const { captureHintDismissed } = settings;
    const remember = () => updateSettings({ captureHintDismissed: true });
    // The hint may end the attempt before the system is asked at all.
    if (!(await ensureFullScreenCaptureHint(captureHintDismissed, remember, allowedTime))) return;
    if (allowedTime.aborted) return;
    const started = await ScreenRecord.start();
    // The cleanup's stop may have come before filming began and so had nothing to end; a start
    // that succeeds afterwards has to be stopped here.
    if (allowedTime.aborted) {
      if (started) await ScreenRecord.stop();
      return;
    }
    // A refused start answers false: the state stays off and no notice shows.
    setRecording(started);
    if (started) showToast(t('session.recordOrientationLocked'));
  };

  // The recording counts as over even if nothing was saved; only the notice depends on the result.
  const stop = async () => {
    const saved = await ScreenRecord.stop();
    setRecording(false);
    if (saved) showToast(t('session.recordSaved'));
  };

  const toggle = async () => {
    // A tap during a start or stop is dropped, not queued, so the two can't overlap.
    if (isBusy.current) return;
    isBusy.current = true;
    await (isRecording ? stop() : start());
    isBusy.current = false;
  };

  const takeScreenshot = async () => {
    if (await ScreenRecord.screenshot()) showToast(t('session.screenshotSaved'));
  };

  return {
    isAvailable: ScreenRecord.isAvailable,
    isBlocked,
    isRecording,
    // The promise is dropped here so that callers get a plain handler.
    toggle: () => void toggle(),
    takeScreenshot: () => void takeScreenshot(),
  };
}
