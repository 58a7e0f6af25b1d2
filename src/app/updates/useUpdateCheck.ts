// Looks for a new release when the app starts and when the user returns to it, never in a session.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { fetchLatestRelease, type ReleaseInfo } from '#/api/releases';
import { APP_VERSION, IS_PLAY_CHANNEL } from '#/build/edition';
import { onAppActiveChange } from '#/platform/device/appState';
import { useSettings } from '#/settings/SettingsProvider';
import {
  bannerFor,
  shouldCheck,
  type UpdateBannerInfo,
  updateUrlFor,
  updateVerdict,
} from './updateRules';

type UpdateCheck = {
  /**
   * Null at least until a check has found a release, since the release is held in state and not in
   * the settings.
   */
  banner: UpdateBannerInfo | null;
  url: string | null;
  /** Puts the banner off until a newer release comes. */
  dismiss: () => void;
};

export function useUpdateCheck(inSession: boolean): UpdateCheck {
  const { settings, isLoaded, updateSettings } = useSettings();
  const [release, setRelease] = useState<ReleaseInfo | null>(null);
  // A ref changes at once and without a render, so a return to the app during a fetch already sees
  // it and starts no second one.
  const running = useRef(false);

  // As an effect event it reads the current settings and inSession on each call, so the effect
  // below need not subscribe anew when they change.
  const check = useEffectEvent(async () => {
    const lastCheckedAt = settings.lastUpdateCheckAt;
    if (running.current || !shouldCheck({ lastCheckedAt, now: Date.now(), inSession })) return;
    running.current = true;
    const found = await fetchLatestRelease();
    running.current = false;
    // Without a find the time of the last check stays as it was, so this attempt doesn't count as
    // one.
    if (!found) return;
    setRelease(found);
    updateSettings({ lastUpdateCheckAt: Date.now() });
  });

  useEffect(() => {
    // The time of the last check comes from the settings, so nothing is asked before they are
    // loaded.
    if (!isLoaded) return;
    void check();
    return onAppActiveChange((active) => {
      if (active) void check();
    });
  }, [isLoaded]);

  const verdict = updateVerdict(APP_VERSION, release);
  const dismissedVersion = settings.dismissedUpdateVersion;
  return {
    banner: release && bannerFor({ verdict, latest: release.latest, dismissedVersion }),
    url: updateUrlFor(release?.url ?? null, IS_PLAY_CHANNEL),
    dismiss: () => {
      if (release) updateSettings({ dismissedUpdateVersion: release.latest });
    },
  };
}
