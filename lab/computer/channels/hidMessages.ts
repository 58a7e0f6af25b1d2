// What a viewer says on the "hid" channel, read once.
import {
  asBoolean,
  asNumber,
  asObject,
  asText,
  type JsonObject,
  parseJson,
} from '../../../src/common/json.ts';
import type { MouseButton } from '../desktop/Widget.ts';

export type PermLevel = 'full' | 'no_files_clipboard';
export type QualityLevel = 'auto' | 'high' | 'medium' | 'low';

export type InputEvent =
  | { kind: 'mouse_move'; x: number; y: number }
  | { kind: 'mouse_down' | 'mouse_up'; button: MouseButton }
  | { kind: 'mouse_wheel'; delta: number }
  | { kind: 'key_down' | 'key_up'; keyCode: number }
  | { kind: 'key_down'; key: string }
  | { kind: 'approve_uac' | 'decline_uac' | 'send_sas' | 'lock_workstation' };

export type HidMessage =
  | { type: 'hid'; input: InputEvent }
  | { type: 'clipboard' | 'chat'; text: string }
  | { type: 'watermark'; identity: string | null }
  | { type: 'list_displays' }
  | { type: 'select_display'; displayId: number }
  | {
      type: 'black_screen' | 'view_only' | 'live_stats' | 'quality_hud' | 'mic_state';
      on: boolean;
    }
  | { type: 'perm_level'; level: PermLevel }
  | { type: 'quality_manual'; level: QualityLevel }
  | { type: 'unlock-credential'; username: string; password: string }
  | { type: 'reboot'; safeMode: boolean }
  | { type: 'collect_telemetry' | 'collect_inventory'; requestId: string }
  | { type: 'run_approved_script'; requestId: string; shell: string; script: string }
  | {
      type: 'install_app';
      requestId: string;
      source: string;
      packageId: string;
      silentArguments: string;
    };

const QUALITY_LEVELS: readonly QualityLevel[] = ['auto', 'high', 'medium', 'low'];

/** Gives nothing for what the computer doesn't understand. */
export function readHidMessage(text: string): HidMessage | undefined {
  const fields = asObject(parseJson(text));
  const type = asText(fields?.type);
  if (!fields || type === undefined) return undefined;
  switch (type) {
    case 'hid': {
      const input = readInput(fields);
      return input && { type, input };
    }
    case 'clipboard':
    case 'chat': {
      const said = asText(fields.text);
      return said === undefined ? undefined : { type, text: said };
    }
    case 'watermark':
      return {
        type,
        identity: fields.required === true ? (asText(fields.identity) ?? null) : null,
      };
    case 'list_displays':
      return { type };
    case 'select_display': {
      const displayId = asNumber(fields.displayId);
      return displayId === undefined ? undefined : { type, displayId };
    }
    case 'black_screen':
    case 'view_only':
    case 'live_stats':
    case 'quality_hud':
    case 'mic_state': {
      const on = asBoolean(fields.on);
      return on === undefined ? undefined : { type, on };
    }
    case 'perm_level': {
      const { level } = fields;
      return level === 'full' || level === 'no_files_clipboard' ? { type, level } : undefined;
    }
    case 'quality_manual': {
      const level = QUALITY_LEVELS.find((known) => known === fields.level);
      return level && { type, level };
    }
    case 'unlock-credential':
      return {
        type,
        username: asText(fields.username) ?? '',
        password: asText(fields.password) ?? '',
      };
    case 'reboot':
      return { type, safeMode: fields.safeMode === true };
    default:
      return readRequest(type, fields);
  }
}

function readRequest(type: string, fields: JsonObject): HidMessage | undefined {
  const requestId = asText(fields.requestId);
  if (requestId === undefined) return undefined;
  switch (type) {
    case 'collect_telemetry':
    case 'collect_inventory':
      return { type, requestId };
    case 'run_approved_script':
      return {
        type,
        requestId,
        shell: asText(fields.shell) ?? '',
        script: asText(fields.script) ?? '',
      };
    case 'install_app':
      return {
        type,
        requestId,
        source: asText(fields.source) ?? '',
        packageId: asText(fields.packageId) ?? '',
        // Viewers write the installer's arguments under this name.
        silentArguments: asText(fields.sha256) ?? '',
      };
    default:
      return undefined;
  }
}

function readInput(fields: JsonObject): InputEvent | undefined {
  const kind = asText(fields.kind);
  switch (kind) {
    case 'mouse_move': {
      const x = asNumber(fields.x);
      const y = asNumber(fields.y);
      return x === undefined || y === undefined ? undefined : { kind, x, y };
    }
    case 'mouse_down':
    case 'mouse_up': {
      const { button } = fields;
      const known = button === 'Left' || button === 'Right' || button === 'Middle';
      return known ? { kind, button } : undefined;
    }
    case 'mouse_wheel': {
      const delta = asNumber(fields.delta);
      return delta ? { kind, delta } : undefined;
    }
    case 'key_down':
    case 'key_up': {
      const keyCode = asNumber(fields.keyCode);
      if (keyCode !== undefined) return { kind, keyCode };
      const key = asText(fields.key);
      return key && kind === 'key_down' ? { kind, key } : undefined;
    }
    case 'approve_uac':
    case 'decline_uac':
    case 'send_sas':
    case 'lock_workstation':
      return { kind };
    default:
      return undefined;
  }
}
