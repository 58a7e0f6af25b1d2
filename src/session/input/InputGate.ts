// The one door through which keys and pointer leave for the remote machine. It knows what is down
// there, so that nothing stays pressed when the viewer stops, or was cut off, halfway.
import type { HidInput } from '#/webrtc/channels/hidMessages';

export class InputGate {
  readonly #send: (input: HidInput) => void;
  /** The release that each pressed key and button still needs, in the order of the presses. */
  readonly #releases = new Map<number | string, HidInput>();
  #isOpen = false;
  #viewOnly = false;

  constructor(send: (input: HidInput) => void) {
    this.#send = send;
  }

  readonly forward = (input: HidInput): void => {
    if (!this.#isOpen || this.#viewOnly) return;
    this.#remember(input);
    this.#send(input);
  };

  /** Follows the control channel. What was down when it closed is released when it opens again. */
  setOpen(open: boolean): void {
    this.#isOpen = open;
    if (open) this.releaseAll();
  }

  setViewOnly(on: boolean): void {
    if (on) this.releaseAll();
    this.#viewOnly = on;
  }

  releaseAll(): void {
    if (!this.#isOpen) return;
    for (const release of this.#releases.values()) this.#send(release);
    this.#releases.clear();
  }

  #remember(input: HidInput): void {
    if ('keyCode' in input) {
      const { kind, keyCode } = input;
      if (kind === 'key_up') this.#releases.delete(keyCode);
      else if (!this.#releases.has(keyCode))
        this.#releases.set(keyCode, { kind: 'key_up', keyCode });
    } else if ('button' in input) {
      const { kind, button } = input;
      if (kind === 'mouse_up') this.#releases.delete(button);
      else this.#releases.set(button, { kind: 'mouse_up', button });
    }
  }
}
