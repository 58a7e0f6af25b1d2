// A viewer's pointer and keyboard on the computer's desktop. What it still holds down when it leaves
// is let go.
import type { MouseButton } from '../desktop/Widget.ts';
import type { InputEvent } from './hidMessages.ts';
import type { Host, Visit } from './Visit.ts';

const WHEEL_STEP = 120;

export class ViewerInput {
  readonly #computer: Host;
  readonly #session: Visit;
  readonly #keys = new Set<number>();
  readonly #buttons = new Set<MouseButton>();

  constructor(computer: Host, session: Visit) {
    this.#computer = computer;
    this.#session = session;
  }

  take(input: InputEvent): void {
    if (this.#session.posture.viewOnly) return;
    const { machine } = this.#computer;
    const { desktop } = machine;
    switch (input.kind) {
      case 'mouse_move':
        desktop.movePointer(machine.displayOf(this.#session.displayId), input.x, input.y);
        break;
      case 'mouse_down':
        this.#buttons.add(input.button);
        desktop.pressButton(input.button);
        break;
      case 'mouse_up':
        this.#buttons.delete(input.button);
        desktop.releaseButton(input.button);
        break;
      case 'mouse_wheel':
        desktop.turnWheel(input.delta / WHEEL_STEP);
        break;
      case 'key_down':
        if ('key' in input) desktop.typeText(input.key);
        else {
          this.#keys.add(input.keyCode);
          desktop.pressKey(input.keyCode);
        }
        break;
      case 'key_up':
        this.#keys.delete(input.keyCode);
        desktop.releaseKey(input.keyCode);
        break;
      case 'approve_uac':
        this.#approve();
        break;
      case 'decline_uac':
        machine.answerElevation(false);
        break;
      case 'send_sas':
        machine.showSecurityScreen();
        break;
      case 'lock_workstation':
        this.#computer.lock();
        break;
    }
  }

  release(): void {
    const { desktop } = this.#computer.machine;
    for (const button of this.#buttons) desktop.releaseButton(button);
    for (const key of this.#keys) desktop.releaseKey(key);
    this.#buttons.clear();
    this.#keys.clear();
  }

  #approve(): void {
    const { elevation } = this.#computer.options;
    const ok = elevation === 'works';
    this.#session.say({ type: 'approve_uac_result', ok, reason: ok ? undefined : elevation });
    if (ok) this.#computer.machine.answerElevation(true);
  }
}
