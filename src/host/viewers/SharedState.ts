// What all viewers have in common, kept so that one who comes late sees what the others see: the
// phone's state, the drawings, and the watermark that they ask for.
import { RemoteControl, type ScreenSize } from '#/platform/input/RemoteControl';
import { AnnotationStore } from '#/webrtc/channels/AnnotationStore';
import {
  type AnnotationMessage,
  DEFAULT_COLOR,
  makeAnnotationId,
  serializeAnnotation,
} from '#/webrtc/channels/annotations';
import type { HostSlots } from '../ground/HostSlots';
import type { HostState, PhoneMessage } from './peerMessages';
import type { Viewers } from './Viewers';

type HostReplayState = { [State in HostState as State['type']]?: State };

export class SharedState {
  readonly #owner: HostSlots;
  readonly #viewers: Viewers;
  readonly #replay: HostReplayState = {};
  readonly #annotations = new AnnotationStore();
  /** In the order in which the viewers first asked; the last one is drawn. */
  readonly #viewerWatermarks = new Map<string, string>();

  constructor(owner: HostSlots, viewers: Viewers) {
    this.#owner = owner;
    this.#viewers = viewers;
    // Nobody will ever say otherwise, and a viewer who isn't told takes control for granted.
    if (!RemoteControl.isAvailable) {
      this.announce({ type: 'control_state', available: false, isForGood: true });
    }
  }

  /** Sends to every viewer; gives whether any took it. */
  broadcast(message: PhoneMessage): boolean {
    return this.#viewers.peers().filter((peer) => peer.send(message)).length > 0;
  }

  /** Broadcasts, and keeps it for those who come later. */
  announce(state: HostState): boolean {
    Object.assign(this.#replay, { [state.type]: state });
    return this.broadcast(this.#asOfNow(state));
  }

  /** Whether the phone obeys has changed. Every version of the viewer shows this. */
  followObedience(): void {
    const { control_state } = this.#replay;
    if (control_state) this.announce(control_state);
  }

  replayState(): HostState[] {
    const { screen_info, black_screen, video_source, torch_state, control_state } = this.#replay;
    return [screen_info, black_screen, video_source, torch_state, control_state]
      .filter((state) => state !== undefined)
      .map((state) => this.#asOfNow(state));
  }

  /** A phone that can be controlled obeys only while it is seen. */
  #asOfNow(state: HostState): HostState {
    if (state.type !== 'control_state') return state;
    return { ...state, available: state.available && this.#viewers.isCaptureLive() };
  }

  isControllable(): boolean {
    return this.#replay.control_state?.available === true;
  }

  showsScreen(): boolean {
    return this.#replay.video_source?.source !== 'camera';
  }

  screenSize(): ScreenSize | null {
    return this.#replay.screen_info ?? null;
  }

  /** The mask and the torch go with the last viewer; that the camera has a torch stays true. */
  switchOff(): void {
    const { black_screen: mask, torch_state: torch } = this.#replay;
    this.#replay.black_screen = undefined;
    this.#replay.torch_state = torch && { ...torch, on: false };
    if (mask?.on) this.#owner.onBlackScreen.tell(false);
    if (torch?.on) this.#owner.onTorch.tell(false);
  }

  /** Keeps an annotation and shows it to every viewer but the one who drew it. */
  handleAnnotation(annotation: AnnotationMessage): void {
    this.#annotations.apply(annotation);
    this.#relay(annotation);
  }

  replayAnnotations(): AnnotationMessage[] {
    return this.#annotations.replaySnapshot();
  }

  setViewerWatermark(viewerId: string, identity: string | null): void {
    if (identity) this.#viewerWatermarks.set(viewerId, identity);
    else this.#viewerWatermarks.delete(viewerId);
    this.#owner.onWatermarkChanged.tell([...this.#viewerWatermarks.values()].at(-1) ?? null);
  }

  /** Takes away what a viewer who has left drew or asked for. */
  forgetViewer(viewerId: string): void {
    if (this.#viewerWatermarks.has(viewerId)) this.setViewerWatermark(viewerId, null);
    if (!this.#annotations.removeViewer(viewerId)) return;
    this.#relay({
      type: 'annotation',
      kind: 'clear',
      id: makeAnnotationId(),
      points: [],
      color: DEFAULT_COLOR,
      viewerId,
      ts: Date.now(),
    });
  }

  #relay(annotation: AnnotationMessage): void {
    const text = serializeAnnotation(annotation);
    for (const peer of this.#viewers.peers()) {
      if (peer.viewerId !== annotation.viewerId) peer.sendAnnotation(text);
    }
    const { onAnnotationsChanged } = this.#owner;
    if (onAnnotationsChanged.isSet()) onAnnotationsChanged.tell(this.#annotations.active());
  }
}
