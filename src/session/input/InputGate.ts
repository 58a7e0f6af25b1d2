// The one door through which keys and pointer leave for the remote machine. It knows what is down
// there, so that nothing stays pressed when the viewer stops, or was cut off, halfway.
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import type { HidInput } from '#/webrtc/channels/hidMessages';

/** For this long a link may be dead before it shows, and still take what it is given. */
const UNNOTICED_MS = 15_000;
/** A press and its release that leave this close together arrive together, or not at all. */
const TOGETHER_MS = 10;

/** The release of a key, by its code, or of a button, by its name, in the order of the presses. */
type Releases = Map<number | string, { release: HidInput; at: number }>;

type Line = {
  send: (input: HidInput) => void;
  /** Whether the line carries right now; an open channel may keep what it is given for later. */
  carries: () => boolean;
};

export class InputGate {
  readonly #line: Line;
  /** What is down, and since when. */
  readonly #held: Releases = new Map();
  /** What was let go on this channel, and when. */
  readonly #letGo: Releases = new Map();
  #status: ConnectionStatus['status'] = 'connecting';
  /** When the link was found to be down, until it is up again. */
  #lostAt: number | null = null;
  #hasChannel = false;
  #viewOnly = false;

  constructor(line: Line) {
    this.#line = line;
  }

  /** Gives whether it left. While the line is down only releases do: anything else would be done later,
   * on a picture that nobody has seen yet. */
  readonly forward = (input: HidInput): boolean => {
    // A button whose press was kept back has nothing to let go of: what lies under the pointer by now
    // may take the release for a choice.
    const isAllowed = this.#letsGo(input) || (input.kind !== 'mouse_up' && this.#line.carries());
    const leaves = this.#isOpen && !this.#viewOnly && isAllowed;
    if (leaves) this.#pass(input);
    return leaves;
  };

  setStatus(status: ConnectionStatus['status']): void {
    this.#status = status;
    // A channel that has outlived the loss makes up for it by itself.
    this.#lostAt = status === 'connected' ? null : (this.#lostAt ?? Date.now());
  }

  /** Follows the control channel. What may be down when it closes is released when it opens again. */
  setOpen(open: boolean): void {
    this.#hasChannel = open;
    if (open) {
      this.releaseAll();
      return;
    }
    const lastSure = (this.#lostAt ?? Date.now()) - UNNOTICED_MS;
    for (const [name, entry] of this.#letGo) if (entry.at > lastSure) this.#held.set(name, entry);
    this.#letGo.clear();
  }

  setViewOnly(on: boolean): void {
    if (on) this.releaseAll();
    this.#viewOnly = on;
  }

  releaseAll(): void {
    if (!this.#isOpen) return;
    for (const { release } of [...this.#held.values()]) this.#pass(release);
  }

  get #isOpen(): boolean {
    return this.#hasChannel && this.#status !== 'failed' && this.#status !== 'disconnected';
  }

  #letsGo(input: HidInput): boolean {
    if (input.kind === 'mouse_up') return this.#held.has(input.button);
    return input.kind === 'key_up' && this.#held.has(input.keyCode);
  }

  #pass(input: HidInput): void {
    if ('keyCode' in input) {
      const { kind, keyCode } = input;
      this.#remember(keyCode, kind === 'key_down', { kind: 'key_up', keyCode });
    } else if ('button' in input) {
      const { kind, button } = input;
      this.#remember(button, kind === 'mouse_down', { kind: 'mouse_up', button });
    }
    this.#line.send(input);
  }

  #remember(name: number | string, isPress: boolean, release: HidInput): void {
    const held = this.#held.get(name);
    const at = Date.now();
    if (isPress) {
      this.#held.set(name, held ?? { release, at });
    } else if (held) {
      this.#held.delete(name);
      if (at - held.at > TOGETHER_MS) this.#letGo.set(name, { release, at });
    }
  }
}
