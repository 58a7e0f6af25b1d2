// The "hid" channel from a phone host's side: what it reads there, and what it says.
import { asBoolean, asNumber, asObject, asText, parseJson } from '#/common/json';
import type { ScreenSize } from '#/platform/input/RemoteControl';
import type { ChatMessage } from '#/webrtc/channels/chatMessage';
import type { ControlStateMessage } from '#/webrtc/channels/controlState';
import {
  type BlackScreenError,
  complete,
  type ManualQuality,
  oneOf,
  type PermLevel,
  type QualitySnapshot,
  type VideoSource,
} from '#/webrtc/channels/hidMessages';
import type { HidEvent } from '../input/HidGestureTranslator';
import { ANDROID_ACTIONS, type AndroidAction } from '../input/performInput';
import type { Tiers } from '../quality/qualityLadder';

/** What a viewer has limited itself to. */
export type Posture = { viewOnly: boolean; permLevel: PermLevel };

/** What any viewer may say. */
type Remark =
  | { type: 'quality_hud' | 'view_only' | 'mic_state'; on: boolean }
  | { type: 'quality_manual'; level: ManualQuality }
  | { type: 'perm_level'; level: PermLevel }
  | { type: 'watermark'; identity: string | null }
  | ChatMessage;

/** What acts on the phone or reads from it, and so is not for a viewer who only watches. */
type Command =
  | { type: 'hid'; event: HidEvent }
  | { type: 'black_screen' | 'torch'; on: boolean }
  | { type: 'android_action'; action: AndroidAction }
  | { type: 'clipboard'; text: string }
  | { type: 'collect_telemetry'; requestId: string }
  | { type: 'run_approved_script'; requestId: string; shell: string; script: string };

export type ViewerRequest = Remark | Command;

/** A state of the phone that every viewer is told, also one who comes later. */
export type HostState =
  | ({ type: 'screen_info' } & ScreenSize)
  | { type: 'black_screen'; on: boolean; error?: BlackScreenError }
  | { type: 'video_source'; source: VideoSource }
  | { type: 'torch_state'; on: boolean; available: boolean }
  | ControlStateMessage;

export type PhoneMessage =
  | HostState
  | ChatMessage
  | { type: 'host_info'; platform: 'android' }
  | { type: 'host_auto_accept'; enabled: boolean }
  | ({ type: 'posture_state' } & Posture)
  | { type: 'clipboard'; text: string }
  | { type: 'telemetry_result'; requestId: string; telemetry: string; error?: string }
  | {
      type: 'run_script_result';
      requestId: string;
      exit: number;
      stdout: string;
      stderr: string;
      error?: string;
    }
  | ({ type: 'quality_snapshot' } & Tiers & QualitySnapshot)
  | { type: 'host:sharing-stopped' };

const REMARKS: readonly string[] = [
  'quality_hud',
  'view_only',
  'mic_state',
  'quality_manual',
  'perm_level',
  'watermark',
  'chat',
] satisfies Remark['type'][];

export function filesClipboardBlocked({ viewOnly, permLevel }: Posture): boolean {
  return viewOnly || permLevel === 'no_files_clipboard';
}

export function isAllowed({ type }: ViewerRequest, posture: Posture): boolean {
  if (type === 'clipboard') return !filesClipboardBlocked(posture);
  return !posture.viewOnly || REMARKS.includes(type);
}

/** An arrived message, or nothing when a phone has no use for it or a field that it needs is missing. */
export function readViewerRequest(text: string): ViewerRequest | undefined {
  const message = asObject(parseJson(text)) ?? {};
  const { type } = message;
  const requestId = asText(message.requestId);
  switch (type) {
    case 'hid': {
      const event = {
        kind: asText(message.kind) ?? '',
        x: asNumber(message.x),
        y: asNumber(message.y),
        button: asText(message.button),
        delta: asNumber(message.delta),
        key: asText(message.key),
        keyCode: asNumber(message.keyCode),
      };
      return { type, event };
    }
    case 'quality_hud':
    case 'view_only':
    case 'mic_state':
    case 'black_screen':
    case 'torch':
      return complete({ type, on: asBoolean(message.on) });
    case 'quality_manual':
      return complete({ type, level: oneOf(message.level, ['auto', 'high', 'medium', 'low']) });
    case 'perm_level':
      return complete({ type, level: oneOf(message.level, ['full', 'no_files_clipboard']) });
    case 'android_action':
      return complete({ type, action: oneOf(message.action, ANDROID_ACTIONS) });
    case 'chat':
    case 'clipboard':
      return complete({ type, text: asText(message.text) });
    case 'watermark':
      return { type, identity: (message.required === true && asText(message.identity)) || null };
    case 'collect_telemetry':
      return complete({ type, requestId });
    case 'run_approved_script': {
      const shell = asText(message.shell) ?? '';
      return complete({ type, requestId, shell, script: asText(message.script) ?? '' });
    }
    default:
      return undefined;
  }
}
