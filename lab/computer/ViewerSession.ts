// One viewer's session: its channels, what it may do, and which display it looks at.
import type { Computer } from './Computer.ts';
import { type HidMessage, type InputEvent, type PermLevel, readHidMessage } from './hidMessages.ts';
import { Peer } from './Peer.ts';
import type { FrameTaker } from './picture/FrameFeed.ts';
import type { ConnectionRequest } from './SignallingLink.ts';

/** Beyond this the viewer is behind, and older frames would only delay newer ones. */
const WAITING_PICTURE_BYTES = 300_000;
const WHEEL_STEP = 120;

export class ViewerSession implements FrameTaker {
  readonly request: ConnectionRequest;
  readonly peer: Peer;
  readonly #computer: Computer;
  #viewOnly = false;
  #permLevel: PermLevel = 'full';
  #displayId = 1;

  constructor(computer: Computer, request: ConnectionRequest) {
    this.#computer = computer;
    this.request = request;
    const { viewerId } = request;
    this.peer = new Peer({
      answer: (sdp) => computer.link.answer(viewerId, sdp),
      candidate: (candidate) => computer.link.candidate(viewerId, candidate),
      opened: (label) => this.#opened(label),
      received: (label, message) => this.#received(label, message),
      track: () => {},
      connected: () => {},
      lost: () => computer.leave(this),
    });
  }

  get displayId(): number {
    return this.#displayId;
  }

  show(frame: Uint8Array<ArrayBuffer>): boolean {
    if (this.peer.waiting('video') > WAITING_PICTURE_BYTES) return false;
    this.peer.send('video', frame);
    return true;
  }

  say(message: { type: string } & Record<string, unknown>): void {
    this.peer.send('hid', JSON.stringify(message));
  }

  close(): void {
    this.#computer.feedOf(this.#displayId).remove(this);
    this.peer.close();
  }

  #opened(label: string): void {
    if (label === 'hid') this.#greet();
    if (label === 'video' && !this.request.toolsOnly) this.#watch(this.#displayId);
  }

  #greet(): void {
    const { options } = this.#computer;
    this.say({ type: 'host_info', platform: 'windows' });
    this.say({ type: 'host_auto_accept', enabled: options.autoAccept });
    this.#sayDisplay();
  }

  #received(label: string, message: string | Uint8Array): void {
    const { viewerId } = this.request;
    this.#computer.record(viewerId, label, message);
    if (label !== 'hid' || typeof message !== 'string') return;
    const read = readHidMessage(message);
    if (read) this.#serve(read);
  }

  #serve(message: HidMessage): void {
    const { desktop, clipboard } = this.#computer;
    switch (message.type) {
      case 'hid':
        if (!this.#viewOnly) this.#input(message.input);
        break;
      case 'list_displays':
        this.#sayDisplays();
        break;
      case 'select_display':
        this.#watch(message.displayId);
        this.#sayDisplay();
        this.#sayDisplays();
        break;
      case 'view_only':
        this.#viewOnly = message.on;
        this.#sayPosture();
        break;
      case 'perm_level':
        this.#permLevel = message.level;
        this.#sayPosture();
        break;
      case 'clipboard':
        if (!this.#viewOnly && this.#permLevel === 'full') clipboard.receive(message.text);
        desktop.changed();
        break;
    }
  }

  #input(input: InputEvent): void {
    const { desktop } = this.#computer;
    switch (input.kind) {
      case 'mouse_move':
        desktop.movePointer(this.#display, input.x, input.y);
        break;
      case 'mouse_down':
        desktop.pressButton(input.button);
        break;
      case 'mouse_up':
        desktop.releaseButton(input.button);
        break;
      case 'mouse_wheel':
        desktop.turnWheel(input.delta / WHEEL_STEP);
        break;
      case 'key_down':
        if ('key' in input) desktop.typeText(input.key);
        else desktop.pressKey(input.keyCode);
        break;
      case 'key_up':
        desktop.releaseKey(input.keyCode);
        break;
    }
  }

  get #display() {
    return this.#computer.displayOf(this.#displayId);
  }

  #watch(displayId: number): void {
    this.#computer.feedOf(this.#displayId).remove(this);
    this.#displayId = this.#computer.displayOf(displayId).id;
    this.#computer.feedOf(this.#displayId).add(this, 1000);
  }

  #sayDisplay(): void {
    const { width, height } = this.#display;
    this.say({ type: 'screen_info', width, height });
  }

  #sayDisplays(): void {
    const list = this.#computer.desktop.displays.map(({ id, width, height, isPrimary }) => {
      return { id, width, height, is_primary: isPrimary };
    });
    this.say({ type: 'displays', list, currentId: this.#displayId });
  }

  #sayPosture(): void {
    this.say({ type: 'posture_state', viewOnly: this.#viewOnly, permLevel: this.#permLevel });
  }
}
