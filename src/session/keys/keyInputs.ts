// Keyboard events as the remote machine takes them.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { keyToVk } from './virtualKeys';

export function keyDown(keyCode: number): HidInput {
  return { kind: 'key_down', keyCode };
}

export function keyUp(keyCode: number): HidInput {
  return { kind: 'key_up', keyCode };
}

/** A press and its release; nothing for a key that Windows has no code for. */
export function pressKey(key: string): HidInput[] {
  const keyCode = keyToVk(key);
  return keyCode === undefined ? [] : [keyDown(keyCode), keyUp(keyCode)];
}

/** Types one whole character, whatever key would carry it there. */
export function typeCharacter(key: string): HidInput {
  return { kind: 'key_down', key };
}

/** A whole text, whose line ends are Enter. */
export function typeText(text: string): HidInput[] {
  return [...text.replaceAll('\r', '')].flatMap((character) =>
    character === '\n' ? pressKey('Enter') : typeCharacter(character),
  );
}
