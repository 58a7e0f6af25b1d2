// Turns the keys of a physical keyboard into what the remote machine takes: characters as text, with
// dead keys joined to their letters, and everything else as real presses and releases.
import type { HardwareKeyEvent } from '#/platform/input/hardwareEvents';
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import {
  androidKeyCodeToEKey,
  isAltGr,
  isPrintableClassKeyCode,
  isShortcutModifier,
} from './androidKeys';
import { composeDeadKey } from './deadKeys';
import { keyDown, keyUp, typeCharacter } from './keyInputs';
import { type KeyResolution, resolveChar } from './resolveChar';
import { keyToVk } from './virtualKeys';

const MODIFIERS = ['Shift', 'Control', 'Alt', 'Meta'];

export class HardwareKeyTranslator {
  readonly #layout: () => PhysicalKeyboardLayout;
  /** The virtual key that each key went down as, in that order: its release must name the same. */
  readonly #held = new Map<number, number>();
  /** Keys whose press gave text; text has no release. */
  readonly #typing = new Set<number>();
  #accent = '';

  /** The layout is asked at every key, so that a change of the setting applies at once. */
  constructor(layout: () => PhysicalKeyboardLayout = () => 'auto') {
    this.#layout = layout;
  }

  translate(event: HardwareKeyEvent): HidInput[] {
    return event.action === 'down' ? this.#down(event) : this.#up(event.keyCode);
  }

  /** The releases of all keys still held; afterwards every key starts afresh. */
  flush(): HidInput[] {
    const releases = [...this.#held.values()].map(keyUp);
    this.#held.clear();
    this.#typing.clear();
    this.#accent = '';
    return releases;
  }

  #up(keyCode: number): HidInput[] {
    // A modifier may have gone down before anybody listened.
    const virtualKey = this.#held.get(keyCode) ?? modifierKey(keyCode);
    this.#held.delete(keyCode);
    this.#typing.delete(keyCode);
    return virtualKey === undefined ? [] : [keyUp(virtualKey)];
  }

  #down(event: HardwareKeyEvent): HidInput[] {
    const { keyCode, metaState } = event;
    const held = this.#held.get(keyCode);
    if (held !== undefined) return [keyDown(held)];
    const modifier = modifierKey(keyCode);
    // A modifier leaves a waiting accent alone: Shift comes between it and a capital letter.
    if (modifier !== undefined) return this.#hold(keyCode, modifier);

    const resolved = resolveChar(this.#layout(), event);
    if (this.#typing.has(keyCode)) {
      return resolved.kind === 'char' ? [typeCharacter(resolved.char)] : [];
    }
    const isShortcut = isShortcutModifier(metaState);
    if (resolved.kind !== 'none' && !isShortcut) {
      this.#typing.add(keyCode);
      return resolved.kind === 'char' ? this.#type(resolved.char) : this.#wait(resolved.accent);
    }
    // AltGr with a key that then types nothing is nothing at all, rather than the bare key.
    const isEmpty = !isShortcut && isAltGr(metaState) && isPrintableClassKeyCode(keyCode);
    const virtualKey = isEmpty ? undefined : virtualKeyOf(keyCode, resolved);
    const accent = this.#takeAccent();
    return virtualKey === undefined ? accent : [...accent, ...this.#hold(keyCode, virtualKey)];
  }

  #hold(keyCode: number, virtualKey: number): HidInput[] {
    this.#held.set(keyCode, virtualKey);
    return [keyDown(virtualKey)];
  }

  #type(char: string): HidInput[] {
    const composed = this.#accent && composeDeadKey(this.#accent, char);
    if (!composed) return [...this.#takeAccent(), typeCharacter(char)];
    this.#accent = '';
    return [typeCharacter(composed)];
  }

  #wait(accent: string): HidInput[] {
    const before = this.#takeAccent();
    this.#accent = accent;
    return before;
  }

  #takeAccent(): HidInput[] {
    const accent = this.#accent;
    this.#accent = '';
    return accent ? [typeCharacter(accent)] : [];
  }
}

function modifierKey(keyCode: number): number | undefined {
  const name = androidKeyCodeToEKey(keyCode) ?? '';
  return MODIFIERS.includes(name) ? keyToVk(name) : undefined;
}

/** Shortcuts follow the letters that the layout prints on the keys; other keys go by their place. */
function virtualKeyOf(keyCode: number, resolved: KeyResolution): number | undefined {
  const letter = resolved.kind === 'char' && /^[a-z]$/i.test(resolved.char) ? resolved.char : '';
  return keyToVk(letter || (androidKeyCodeToEKey(keyCode) ?? ''));
}
