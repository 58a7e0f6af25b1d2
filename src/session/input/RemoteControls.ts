// Everything by which the viewer acts on the remote machine: fingers, mouse and keys. It lives outside
// of React, so that no drawing stands between a touch and its message.
import { Vibration } from 'react-native';
import { Store } from '#/common/Store';
import { type AppSettings, DEFAULT_SETTINGS } from '#/settings/settingsRecord';
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import type { HidInput, HostPlatform } from '#/webrtc/channels/hidMessages';
import { Viewport } from '../geometry/Viewport';
import { type Circumstances, type Obstacle, obstacleIn, onlyWatches } from '../ground/obstacles';
import { HardwareKeyTranslator } from '../keys/HardwareKeyTranslator';
import {
  type HeldModifiers,
  type ModifierName,
  releaseModifiers,
  toggleModifier,
} from '../keys/modifiers';
import { InputGate } from './InputGate';
import { RemotePointer } from './RemotePointer';
import { TouchGestures } from './TouchGestures';

const TOUCH_PULSE_MS = 10;

type InputSender = {
  sendHid: (input: HidInput) => boolean;
  carries: () => boolean;
  getHostPlatform: () => HostPlatform | undefined;
};

export class RemoteControls {
  readonly viewport = new Viewport();
  readonly modifiers = new Store<HeldModifiers>([]);
  /** What keeps the viewer from acting on what it sees. */
  readonly obstacle = new Store<Obstacle | null>(null);
  /** How often the viewer meant to do something there. A mouse does nothing while it only moves. */
  readonly acts = new Store(0);
  /** How often a button went down there. Each time its caret may have moved. */
  readonly presses = new Store(0);
  readonly pointer: RemotePointer;
  readonly gestures: TouchGestures;
  readonly #keyTranslator: HardwareKeyTranslator;
  readonly #gate: InputGate;
  #client: InputSender | null = null;
  #settings: AppSettings = DEFAULT_SETTINGS;
  #now: Circumstances = {
    viewOnly: false,
    cameraSource: false,
    neverControlled: false,
    controlAvailable: null,
  };

  constructor() {
    this.#gate = new InputGate({
      send: (input) => this.#client?.sendHid(input),
      carries: () => this.#client?.carries() === true,
    });
    this.pointer = new RemotePointer({
      viewport: this.viewport,
      send: this.forward,
      vibrate: () => Vibration.vibrate(TOUCH_PULSE_MS),
      settings: () => this.#settings,
      isPhone: () => this.#client?.getHostPlatform() === 'android',
    });
    this.gestures = new TouchGestures(this.pointer);
    this.#keyTranslator = new HardwareKeyTranslator(() => this.#settings.physicalKeyboardLayout);
  }

  /** Sends one input, unless the viewer only watches or the line is down; gives whether it left. */
  readonly forward = (input: HidInput): boolean => {
    const hasLeft = this.#gate.forward(input);
    const isAct = input.kind !== 'mouse_move' || this.gestures.isTouched;
    if (isAct) this.acts.set(this.acts.get() + 1);
    if (hasLeft && input.kind === 'mouse_down') this.presses.set(this.presses.get() + 1);
    return hasLeft;
  };

  setClient(client: InputSender | null): void {
    this.#client = client;
  }

  setSettings(settings: AppSettings): void {
    this.#settings = settings;
    this.viewport.setFit(settings.videoFit);
  }

  setStatus(status: ConnectionStatus['status']): void {
    this.#gate.setStatus(status);
    // Only a session that is up hears of the mouse.
    if (status !== 'connected') this.pointer.releaseMouse();
  }

  /** Follows the control channel. What was held when it closed is not held any more. */
  setOpen(open: boolean): void {
    this.#gate.setOpen(open);
    if (!open) this.#letGo();
  }

  /** From then on nothing leaves that may not, and what was held is let go first. */
  follow(news: Partial<Circumstances>): void {
    this.#now = { ...this.#now, ...news };
    const obstacle = obstacleIn(this.#now);
    if (onlyWatches(obstacle)) this.releaseAll();
    this.#gate.setViewOnly(onlyWatches(obstacle));
    if (obstacle !== this.obstacle.get()) this.obstacle.set(obstacle);
  }

  /** Nothing stays pressed on the remote machine. */
  releaseAll(): void {
    this.#letGo();
    this.#gate.releaseAll();
  }

  #letGo(): void {
    for (const input of this.#keyTranslator.flush()) this.forward(input);
    this.releaseModifiers();
    this.pointer.release();
  }

  readonly toggleModifier = (name: ModifierName): void => {
    const { held, inputs } = toggleModifier(this.modifiers.get(), name);
    // Only what the remote machine holds shows as held.
    if (inputs.every(this.forward)) this.modifiers.set(held);
  };

  releaseModifiers(): void {
    const held = this.modifiers.get();
    if (held.length === 0) return;
    this.modifiers.set([]);
    for (const input of releaseModifiers(held)) this.forward(input);
  }

  /** Lets go of every physical key; from the next press on, all start afresh. */
  releaseKeys(): void {
    for (const input of this.#keyTranslator.flush()) this.forward(input);
  }

  readonly onKey = (event: Parameters<HardwareKeyTranslator['translate']>[0]): void => {
    for (const input of this.#keyTranslator.translate(event)) this.forward(input);
  };
}
