// Every tool beyond the bottom bar's own, in the order of the buttons, with what its press does.
import { useSyncExternalStore } from 'react';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';
import { useSettings } from '#/settings/SettingsProvider';
import type { IconName } from '#/ui/Icon';
import { usePaste } from '../clipboard/usePaste';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { useHostFacts } from '../ground/HostFacts';
import { safetyCodeOffered } from '../ground/hostAnnouncements';
import { useSession } from '../ground/SessionContext';
import type { PanelName } from '../ground/usePanels';
import { filesBlockedNoticeKey, isFilesBlocked } from '../posture/posture';
import { useDuties } from './DutiesContext';
import type { ToolButtonProps } from './ToolButton';

export type Tool = Omit<ToolButtonProps, 'label' | 'style'> & {
  label: TextKey;
  /** Wanted so often that a wide bottom bar shows it. */
  isQuick?: boolean;
  /** Of use also when the session's end covers the picture. */
  outlivesPicture?: boolean;
};

type Sheet = [name: PanelName, label: TextKey, icon: IconName];

/** These work on a computer with an open session only. */
const COMPUTER_SHEETS: readonly Sheet[] = [
  ['terminal', 'terminal.button', 'terminal-outline'],
  ['procMgr', 'procMgr.button', 'list-outline'],
  ['scripts', 'scriptsLibrary.button', 'build-outline'],
  ['install', 'appInstall.buttonLabel', 'cube-outline'],
  ['inventory', 'inventory.button', 'file-tray-full-outline'],
];

export function useTools(): Tool[] {
  const t = useTexts();
  const session = useSession();
  const { client, panels, viewport, viewOnly, permLevel, status, showToast } = session;
  const { settings, updateSettings } = useSettings();
  const { safetyCode, situation } = useConnection();
  const facts = useHostFacts();
  const { microphone, blackScreen, recorder, reboot, guard, summaryWriter } = useDuties();
  const paste = usePaste();
  const { isMagnified } = viewport;
  const zoomed = useSyncExternalStore(isMagnified.subscribe, isMagnified.get);

  const isConnected = status === 'connected';
  // Those that only ask something of the host have nobody to ask then.
  const isOver = isSessionOver(situation);
  const isComputer = facts.platform !== 'android';
  const restricted = permLevel !== 'full';
  const filesBlocked = isFilesBlocked(session);
  const atSignIn = facts.preloginLocked;
  const fills = settings.videoFit === 'cover';

  const guarded = (act: () => void) => () => {
    if (!guard.refuses()) act();
  };
  const unlessBlocked = (what: 'files' | 'clipboard', act: () => void) =>
    guarded(() => {
      const notice = filesBlockedNoticeKey(session, what);
      if (notice) showToast(t(notice), 'problem');
      else act();
    });
  /** Afterwards one wants to see the picture, not the tools. */
  const closingMore = (act: () => void) => () => {
    panels.toggle('more', false);
    act();
  };
  // What opens beside the picture leaves the button in reach, to close it again.
  const toggleSheet = (name: PanelName) => closingMore(() => panels.toggle(name));
  const sheet = ([name, label, icon]: Sheet): Tool => ({
    label,
    icon,
    active: panels.isOpen(name),
    badge: panels.badge(name),
    outlivesPicture: true,
    onPress: toggleSheet(name),
  });

  const tools: (Tool | false)[] = [
    recorder.isAvailable && {
      label: recorder.isRecording ? 'session.toolStopRecord' : 'session.toolRecord',
      icon: recorder.isRecording ? 'stop-circle' : 'videocam-outline',
      active: recorder.isRecording,
      danger: recorder.isRecording,
      outlivesPicture: recorder.isRecording,
      disabled: recorder.isBlocked,
      onPress: recorder.toggle,
    },
    recorder.isAvailable && {
      label: 'session.toolScreenshot',
      icon: 'camera-outline',
      disabled: recorder.isBlocked,
      onPress: recorder.takeScreenshot,
    },
    {
      label: fills ? 'session.toolFill' : 'session.toolFrame',
      icon: 'resize-outline',
      active: fills,
      onPress: () => updateSettings({ videoFit: fills ? 'contain' : 'cover' }),
    },
    zoomed && {
      label: 'session.toolZoomReset',
      icon: 'search-outline',
      onPress: () => viewport.resetZoom(),
    },
    ZqrAudio.isAvailable() && {
      label: 'session.toolSound',
      icon: settings.audioEnabled ? 'volume-high-outline' : 'volume-mute-outline',
      active: settings.audioEnabled,
      isQuick: true,
      onPress: () => updateSettings({ audioEnabled: !settings.audioEnabled }),
    },
    {
      label: 'session.toolMic',
      icon: microphone.isOn ? 'mic' : 'mic-off-outline',
      active: microphone.isOn,
      disabled: isOver,
      isQuick: true,
      onPress: microphone.toggle,
    },
    {
      label: 'session.toolBlackScreen',
      icon: blackScreen.isOn ? 'eye-off' : 'eye-off-outline',
      active: blackScreen.isOn,
      disabled: isOver,
      dimmed: blackScreen.unavailable !== null,
      onPress: blackScreen.toggle,
    },
    facts.torchAvailable && {
      label: 'session.toolTorch',
      icon: facts.torchOn ? 'flashlight' : 'flashlight-outline',
      active: facts.torchOn,
      disabled: isOver,
      onPress: () => client?.sendTorch(!facts.torchOn),
    },
    {
      label: 'session.toolViewOnly',
      icon: viewOnly ? 'eye' : 'eye-outline',
      active: viewOnly,
      onPress: () => session.setViewOnly(!viewOnly),
    },
    !viewOnly && {
      label: 'session.toolRestricted',
      icon: restricted ? 'shield' : 'shield-outline',
      active: restricted,
      onPress: () => session.setPermLevel(restricted ? 'full' : 'no_files_clipboard'),
    },
    isComputer && {
      label: 'liveStats.button',
      icon: 'speedometer-outline',
      active: panels.isOpen('liveStats'),
      disabled: isOver,
      onPress: toggleSheet('liveStats'),
    },
    {
      label: 'quality.hud.button',
      icon: 'cellular-outline',
      active: panels.isOpen('qualityHud'),
      disabled: isOver,
      onPress: toggleSheet('qualityHud'),
    },
    facts.rebootCapable &&
      isConnected && {
        label: 'reboot.button',
        icon: 'refresh-outline',
        onPress: closingMore(reboot.ask),
      },
    {
      label: 'session.toolPaste',
      icon: 'clipboard-outline',
      disabled: isOver,
      dimmed: filesBlocked || atSignIn,
      isQuick: true,
      onPress: unlessBlocked('clipboard', paste),
    },
    isComputer && {
      label: 'session.toolDisplay',
      icon: 'tv-outline',
      active: panels.isOpen('displays'),
      disabled: isOver,
      isQuick: true,
      onPress: () => {
        panels.toggle('displays');
        client?.requestDisplays();
      },
    },
    safetyCodeOffered(facts) && {
      label: 'security.button',
      icon: safetyCode ? 'shield-checkmark' : 'shield-checkmark-outline',
      active: panels.isOpen('safety'),
      onPress: () => panels.toggle('safety', true),
    },
    {
      ...sheet(['files', 'session.toolFiles', 'folder-outline']),
      dimmed: filesBlocked || atSignIn,
      isQuick: true,
      onPress: unlessBlocked('files', toggleSheet('files')),
    },
    ...(isComputer ? COMPUTER_SHEETS : []).map((entry) => ({
      ...sheet(entry),
      dimmed: atSignIn,
      onPress: guarded(toggleSheet(entry[0])),
    })),
    sheet(['copilot', 'ai.buttonLabel', 'hardware-chip-outline']),
    { ...sheet(['chat', 'chat.toolLabel', 'chatbubble-ellipses-outline']), isQuick: true },
    summaryWriter !== null && sheet(['summary', 'sessionSummary.button', 'document-text-outline']),
    isConnected &&
      !session.toolsOnly &&
      sheet(['annotate', 'annotations.toggle', 'pencil-outline']),
  ];
  return tools
    .filter((tool) => tool !== false)
    .filter(({ outlivesPicture }) => outlivesPicture || situation !== 'failed');
}
