// The modifier keys that stay down by themselves, so that a touch keyboard can make shortcuts.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { keyDown, keyUp } from './keyInputs';

export type ModifierName = 'Control' | 'Alt' | 'Shift' | 'Meta';

/** In the order of their buttons. The labels are what stands on the keys, in every language. */
export const MODIFIER_VK: readonly { name: ModifierName; keyCode: number; label: string }[] = [
  { name: 'Control', keyCode: 17, label: 'Ctrl' },
  { name: 'Alt', keyCode: 18, label: 'Alt' },
  { name: 'Shift', keyCode: 16, label: 'Shift' },
  { name: 'Meta', keyCode: 91, label: 'Win' },
];

/** The modifiers now held, in the order in which they went down, and what to send for the change. */
export type HeldModifiers = readonly ModifierName[];

export function toggleModifier(
  held: HeldModifiers,
  name: ModifierName,
): { held: HeldModifiers; inputs: HidInput[] } {
  return held.includes(name)
    ? { held: held.filter((other) => other !== name), inputs: releaseModifiers([name]) }
    : { held: [...held, name], inputs: codesOf([name]).map(keyDown) };
}

export function releaseModifiers(held: HeldModifiers): HidInput[] {
  return codesOf(held).map(keyUp);
}

/** As the keys are written, for whoever must know that they are still down; empty for none. */
export function labelOf(held: HeldModifiers): string {
  return MODIFIER_VK.filter(({ name }) => held.includes(name))
    .map(({ label }) => label)
    .join(' + ');
}

function codesOf(names: HeldModifiers): number[] {
  return names.flatMap((name) =>
    MODIFIER_VK.filter((modifier) => modifier.name === name).map(({ keyCode }) => keyCode),
  );
}
