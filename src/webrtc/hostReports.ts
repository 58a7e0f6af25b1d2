// Carries what the host reports on the control channel to whoever watches the session.
import type { CallbackSlots } from './CallbackSlots';
import type { HostMessage, ToolReply } from './channels/hidMessages';

/** What a session has to act on itself before anybody else hears of it. */
export type SessionMessage =
  | ToolReply
  | { type: 'session_ended_by_host' | 'host:sharing-stopped' }
  /** Said without words: the control channel has closed, and not from this side. */
  | { type: 'hung_up' };

type HostReport = Exclude<HostMessage, SessionMessage | { type: 'host_info' }>;

export function tellHostReport(slots: CallbackSlots, report: HostReport): void {
  switch (report.type) {
    case 'clipboard':
      slots.onClipboardMessage.tell(report.text);
      break;
    case 'chat':
      slots.onChatMessage.tell(report.text);
      break;
    case 'screen_info':
      slots.onScreenInfo.tell(report.width, report.height);
      break;
    case 'secure_active':
      slots.onSecureActive.tell(report.active);
      break;
    case 'input_secure':
      slots.onInputSecure.tell(report.active);
      break;
    case 'approve_uac_result':
      slots.onApproveUacResult.tell(report.ok, report.reason);
      break;
    case 'black_screen':
      slots.onBlackScreen.tell(report.on, report.error);
      break;
    case 'posture_state':
      slots.onPostureState.tell(report.posture);
      break;
    case 'live_stats_snapshot':
      slots.onLiveStatsSnapshot.tell(report.message);
      break;
    case 'quality_snapshot':
      slots.onQualitySnapshot.tell(report.snapshot);
      break;
    case 'video_source':
      slots.onVideoSource.tell(report.source);
      break;
    case 'torch_state':
      slots.onTorchState.tell(report.on, report.available);
      break;
    case 'control_state':
      slots.onControlState.tell(report.available, report.isForGood);
      break;
    case 'reboot_capable':
      slots.onRebootCapable.tell(report.capable);
      break;
    case 'host_auto_accept':
      slots.onHostAutoAccept.tell(report.enabled);
      break;
    case 'host_auto_login':
      slots.onHostAutoLogin.tell(report.enabled);
      break;
    case 'session_locked':
      slots.onSessionLocked.tell(report.preloginAvailable);
      break;
    case 'prelogin_host':
      slots.onPreloginHost.tell(report.normalClientId);
      break;
    case 'prelogin_accounts':
      slots.onPreloginAccounts.tell(report.accounts, report.preselect);
      break;
    case 'prelogin_locked_user':
      slots.onPreloginLockedUser.tell({
        username: report.username,
        display: report.display,
      });
      break;
    case 'unlock-credential-ack':
      slots.onUnlockResult.tell({ ok: report.ok, reason: report.reason });
      break;
    case 'displays':
      slots.onDisplays.tell(report.list, report.currentId);
      break;
  }
}
