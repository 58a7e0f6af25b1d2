// The banners at the top of the picture: conditions that change how the session behaves. Each one goes
// when its condition does.
import type { TextKey } from '#/i18n/i18n';
import type { IconName } from '#/ui/Icon';
import { showControlUnavailableBanner } from '#/webrtc/channels/controlState';
import type { ViewerPosture } from '../posture/posture';

export type BannerState = ViewerPosture & {
  micOn: boolean;
  /** It went off by itself a moment ago. */
  micWasCut: boolean;
  blackScreenOn: boolean;
  /** Null until a phone host has said whether it can be controlled. */
  controlAvailable: boolean | null;
  neverControlled: boolean;
  /** The viewer has just come, or has just tried to control it all the same. */
  tellsNoControl: boolean;
  rebootRequested: boolean;
  lockHandoff: 'switching' | 'info' | null;
  preloginLocked: boolean;
  cameraSource: boolean;
};

export type Banner = {
  text: TextKey;
  icon: IconName;
  look: 'live' | 'quiet' | 'warning';
};

/** Those that show, from the top down. */
export function sessionBanners(state: BannerState): Banner[] {
  const { viewOnly, lockHandoff, preloginLocked } = state;
  const restricted = state.permLevel === 'no_files_clipboard';
  const all: [shows: boolean, text: TextKey, icon: IconName, look: Banner['look']][] = [
    [state.micOn, 'session.micLive', 'mic', 'live'],
    [state.micWasCut, 'session.micOff', 'mic-off', 'warning'],
    [state.blackScreenOn, 'session.blackScreenActive', 'eye-off', 'quiet'],
    [viewOnly, 'session.viewOnlyActive', 'eye', 'quiet'],
    [restricted && !viewOnly, 'session.restrictedActive', 'shield', 'quiet'],
    [state.tellsNoControl, 'session.neverControlled', 'eye', 'quiet'],
    [
      showControlUnavailableBanner(state.controlAvailable) && !state.neverControlled,
      'session.controlUnavailable',
      'warning',
      'warning',
    ],
    [state.rebootRequested, 'reboot.requested', 'refresh', 'warning'],
    [lockHandoff === 'switching' && !preloginLocked, 'lockHandoff.switching', 'refresh', 'warning'],
    [preloginLocked, 'session.preloginViewOnly', 'lock-closed', 'warning'],
    [lockHandoff === 'info', 'lockHandoff.info', 'lock-closed', 'warning'],
    [state.cameraSource, 'camera.viewerSourceCamera', 'camera', 'quiet'],
  ];
  return all.filter(([shows]) => shows).map(([, text, icon, look]) => ({ text, icon, look }));
}

const TOP_BANNERS_GAP = 8;
const TOP_BANNERS_SIDE_MARGIN = 12;

export function topBannersPlacement({
  toolbarVisible,
  topBarHeight,
  insets,
}: {
  toolbarVisible: boolean;
  topBarHeight: number;
  insets: { top: number; left: number; right: number };
}): { top: number; paddingHorizontal: number } {
  const above = toolbarVisible ? Math.max(topBarHeight, insets.top) : insets.top;
  return {
    top: above + TOP_BANNERS_GAP,
    paddingHorizontal: Math.max(insets.left, insets.right) + TOP_BANNERS_SIDE_MARGIN,
  };
}
