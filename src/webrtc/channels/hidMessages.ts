// The vocabulary of the session's control channel, "hid": one JSON object a message, named by `type`.
import type { InstallMode } from '#/api/auditLog';
import {
  asBoolean,
  asList,
  asNumber,
  asObject,
  asText,
  type JsonObject,
  parseJson,
} from '#/common/json';
import { type ChatMessage, isChatMessage } from './chatMessage';
import { type ControlStateMessage, parseControlState } from './controlState';

/** One event of a pointer or keyboard. Points are pixels of the remote picture; key codes are
 * Windows virtual-key codes. A typed `key` is one whole character and gets no "key_up". */
export type HidInput =
  | { kind: 'mouse_move'; x: number; y: number }
  | { kind: 'mouse_down' | 'mouse_up'; button: string }
  | { kind: 'mouse_wheel'; delta: number }
  | { kind: 'key_down' | 'key_up'; keyCode: number }
  | { kind: 'key_down'; key: string }
  | { kind: 'approve_uac' | 'decline_uac' | 'send_sas' | 'lock_workstation' };

export type PermLevel = 'full' | 'no_files_clipboard';
export type ManualQuality = 'auto' | 'high' | 'medium' | 'low';
export type InstallSource = 'host_file' | 'host_file_interactive';

export type ToolRequest =
  | { type: 'collect_telemetry'; requestId: string }
  | { type: 'run_approved_script'; requestId: string; shell: string; script: string }
  | {
      type: 'install_app';
      requestId: string;
      source: InstallSource;
      packageId: string;
      /** The silent installer's arguments: the agent reads them under this name. */
      sha256: string;
      mode: InstallMode;
    }
  | { type: 'collect_inventory'; requestId: string };

/** What a viewer sends. */
export type ViewerMessage =
  | ({ type: 'hid' } & HidInput)
  | { type: 'clipboard'; text: string }
  | { type: 'watermark'; identity: string | null; required: boolean }
  | { type: 'list_displays' }
  | { type: 'select_display'; displayId: number }
  | { type: 'black_screen' | 'torch' | 'view_only'; on: boolean }
  | { type: 'live_stats' | 'quality_hud' | 'mic_state'; on: boolean }
  | { type: 'perm_level'; level: PermLevel }
  | { type: 'quality_manual'; level: ManualQuality }
  | { type: 'unlock-credential'; username: string; password: string }
  | { type: 'reboot'; safeMode: boolean }
  | ChatMessage
  | ToolRequest;

export type HostPlatform = 'windows' | 'android';
export type VideoSource = 'screen' | 'camera';
export type BlackScreenError = 'unsupported' | 'denied' | 'failed';
export type ApproveUacFailure = 'optin_disabled' | 'prompt_hidden' | 'failed';

/** What the host lets this viewer do; at least one of the two is there. */
export type PostureState = { viewOnly?: boolean; permLevel?: PermLevel };

/** The video quality that a phone host applies; an `fpsCap` of 0 means no cap. */
export type QualitySnapshot = {
  bitrateKbps: number;
  fpsCap: number;
  manual: boolean;
  manualLevel: ManualQuality;
};

export type RemoteDisplay = { id: number; width: number; height: number; is_primary: boolean };
export type RemoteAccount = { username: string; display: string };

type CommandReply = {
  requestId: string;
  exit?: number;
  stdout?: string;
  stderr?: string;
  error?: string;
};

export type ToolReply =
  | { type: 'telemetry_result'; requestId: string; telemetry?: string; error?: string }
  | ({ type: 'run_script_result' | 'install_app_result' } & CommandReply)
  | { type: 'inventory_report'; requestId: string; data?: string; error?: string };

/** What a viewer receives, as its reader gives it. */
export type HostMessage =
  | ToolReply
  | { type: 'host_info'; platform: HostPlatform }
  | { type: 'clipboard'; text: string }
  | { type: 'session_ended_by_host' | 'host:sharing-stopped' }
  | { type: 'screen_info'; width: number; height: number }
  | { type: 'secure_active' | 'input_secure'; active: boolean }
  | { type: 'approve_uac_result'; ok: boolean; reason?: ApproveUacFailure }
  | { type: 'black_screen'; on: boolean; error?: BlackScreenError }
  | { type: 'posture_state'; posture: PostureState }
  | { type: 'live_stats_snapshot'; message: JsonObject }
  | { type: 'quality_snapshot'; snapshot: QualitySnapshot }
  | { type: 'video_source'; source: VideoSource }
  | { type: 'torch_state'; on: boolean; available: boolean }
  | ControlStateMessage
  | { type: 'reboot_capable'; capable: boolean }
  | { type: 'host_auto_accept' | 'host_auto_login'; enabled: boolean }
  | { type: 'session_locked'; preloginAvailable: boolean }
  | { type: 'prelogin_host'; normalClientId?: string }
  | { type: 'prelogin_accounts'; accounts: RemoteAccount[]; preselect?: string }
  | { type: 'prelogin_locked_user'; username: string; display: string }
  | { type: 'unlock-credential-ack'; ok: boolean; reason?: string }
  | ChatMessage
  | { type: 'displays'; list: RemoteDisplay[]; currentId: number };

/** An arrived message, or nothing when it is unknown or a field that it needs is missing. */
export function readHostMessage(data: unknown): HostMessage | undefined {
  const text = asText(data);
  const message = text === undefined ? undefined : asObject(parseJson(text));
  return message && (readToolReply(message) ?? readReport(message));
}

function readToolReply(message: JsonObject): ToolReply | undefined {
  const { type } = message;
  const requestId = asText(message.requestId);
  if (requestId === undefined) return undefined;
  const error = asText(message.error);
  switch (type) {
    case 'telemetry_result':
      return { type, requestId, telemetry: asJsonText(message.telemetry), error };
    case 'run_script_result':
    case 'install_app_result':
      return {
        type,
        requestId,
        exit: asNumber(message.exit),
        stdout: asText(message.stdout),
        stderr: asText(message.stderr),
        error,
      };
    case 'inventory_report':
      return { type, requestId, data: asJsonText(message.data), error };
    default:
      return undefined;
  }
}

/** A document that came as text, or as the object itself. */
function asJsonText(value: unknown): string | undefined {
  return asText(value) ?? (asObject(value) && JSON.stringify(value));
}

function readReport(message: JsonObject): HostMessage | undefined {
  const { type } = message;
  switch (type) {
    case 'host_info': {
      const platform = asText(message.platform);
      if (platform === undefined) return undefined;
      return { type, platform: platform === 'android' ? 'android' : 'windows' };
    }
    case 'session_ended_by_host':
    case 'host:sharing-stopped':
      return { type };
    case 'clipboard':
      return complete({ type, text: asText(message.text) });
    case 'chat':
      return isChatMessage(message) ? message : undefined;
    case 'screen_info':
      return complete({ type, width: asNumber(message.width), height: asNumber(message.height) });
    case 'secure_active':
    case 'input_secure':
      return complete({ type, active: asBoolean(message.active) });
    case 'approve_uac_result': {
      const result = complete({ type, ok: asBoolean(message.ok) });
      const reason = oneOf(message.reason, ['optin_disabled', 'prompt_hidden', 'failed']);
      return result && { ...result, reason };
    }
    case 'black_screen': {
      const state = complete({ type, on: asBoolean(message.on) });
      return state && { ...state, error: parseBlackScreenError(message.error) };
    }
    case 'posture_state': {
      const posture = readPosture(message);
      return posture && { type, posture };
    }
    case 'live_stats_snapshot':
      return { type, message };
    case 'quality_snapshot': {
      const snapshot = readQuality(message);
      return snapshot && { type, snapshot };
    }
    case 'video_source': {
      const source = asText(message.source);
      if (source === undefined) return undefined;
      return { type, source: source === 'camera' ? 'camera' : 'screen' };
    }
    case 'torch_state':
      return complete({
        type,
        on: asBoolean(message.on),
        available: asBoolean(message.available),
      });
    case 'control_state': {
      const available = parseControlState(message);
      if (available === null) return undefined;
      return { type, available, isForGood: asBoolean(message.isForGood) };
    }
    case 'reboot_capable':
      return complete({ type, capable: asBoolean(message.capable) });
    case 'host_auto_accept':
    case 'host_auto_login':
      return complete({ type, enabled: asBoolean(message.enabled) });
    case 'session_locked':
      return complete({ type, preloginAvailable: asBoolean(message.preloginAvailable) });
    case 'prelogin_host':
      return { type, normalClientId: asText(message.normalClientId) };
    case 'prelogin_accounts': {
      const accounts = readEach(message.accounts, readAccount);
      return accounts && { type, accounts, preselect: asText(message.preselect) };
    }
    case 'prelogin_locked_user': {
      const account = readAccount(message);
      return account && { type, ...account };
    }
    case 'unlock-credential-ack':
      return { type, ok: message.ok === true, reason: asText(message.reason) };
    case 'displays':
      return complete({
        type,
        list: readEach(message.list, readDisplay),
        currentId: asNumber(message.currentId),
      });
    default:
      return undefined;
  }
}

function parseBlackScreenError(value: unknown): BlackScreenError | undefined {
  return oneOf(value, ['unsupported', 'denied', 'failed']);
}

function readPosture(message: JsonObject): PostureState | undefined {
  const viewOnly = asBoolean(message.viewOnly);
  const permLevel = oneOf(message.permLevel, ['full', 'no_files_clipboard']);
  if (viewOnly === undefined && permLevel === undefined) return undefined;
  return {
    ...(viewOnly !== undefined && { viewOnly }),
    ...(permLevel !== undefined && { permLevel }),
  };
}

function readQuality(message: JsonObject): QualitySnapshot | undefined {
  return complete({
    bitrateKbps: asNumber(message.bitrateKbps),
    fpsCap: asNumber(message.fpsCap),
    manual: message.manual === true,
    manualLevel: oneOf(message.manualLevel, ['auto', 'high', 'medium', 'low']) ?? 'auto',
  });
}

function readAccount(value: unknown): RemoteAccount | undefined {
  const account = asObject(value);
  const username = asText(account?.username);
  // Many local accounts have no full name.
  return complete({ username, display: asText(account?.display)?.trim() || username });
}

function readDisplay(value: unknown): RemoteDisplay | undefined {
  const display = asObject(value);
  return complete({
    id: asNumber(display?.id),
    width: asNumber(display?.width),
    height: asNumber(display?.height),
    is_primary: display?.is_primary === true,
  });
}

/** The list's readable entries; a bad one costs only itself. */
function readEach<Entry>(
  value: unknown,
  read: (entry: unknown) => Entry | undefined,
): Entry[] | undefined {
  return asList(value)
    ?.map(read)
    .filter((entry) => entry !== undefined);
}

export function oneOf<const Choice extends string>(
  value: unknown,
  choices: readonly Choice[],
): Choice | undefined {
  return choices.find((choice) => choice === value);
}

type Complete<Fields> = { [Name in keyof Fields]: Exclude<Fields[Name], undefined> };

/** The record itself when none of its fields is missing. */
export function complete<const Fields extends object>(
  fields: Fields,
): Complete<Fields> | undefined {
  return isComplete(fields) ? fields : undefined;
}

function isComplete<Fields extends object>(fields: Fields): fields is Fields & Complete<Fields> {
  return !Object.values(fields).includes(undefined);
}
