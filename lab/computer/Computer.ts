// A remote Windows computer: its desktop, whoever looks at it, and its line to the service.
import { Clipboard } from './Clipboard.ts';
import type { Received, Sight } from './control.ts';
import { Desktop } from './desktop/Desktop.ts';
import type { Display } from './desktop/Display.ts';
import { furnish } from './desktop/furnish.ts';
import { TextField } from './desktop/TextField.ts';
import { type ComputerAddress, type ComputerOptions, USUAL } from './options.ts';
import { FrameFeed } from './picture/FrameFeed.ts';
import { type ConnectionRequest, SignallingLink } from './SignallingLink.ts';
import { ViewerSession } from './ViewerSession.ts';

export class Computer {
  readonly options: ComputerOptions;
  readonly received: Received[] = [];
  readonly clipboard: Clipboard;
  readonly desktop: Desktop;
  readonly link: SignallingLink;
  /** Settles when the service knows the computer, or has refused it. */
  readonly online: Promise<void>;
  readonly #feeds = new Map<number, FrameFeed>();
  readonly #sessions = new Map<string, ViewerSession>();

  constructor(address: ComputerAddress, options: Partial<ComputerOptions>) {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    this.online = promise;
    this.options = { ...USUAL, ...options };
    this.clipboard = new Clipboard((copied) => {
      if ('text' in copied) this.tellAll({ type: 'clipboard', text: copied.text });
    });
    const displays = furnish(this.clipboard, {
      copyText: () => this.clipboard.copyText('Copied on the remote computer'),
      copyImage: () => {},
      playSound: () => {},
      changeSettings: () => {},
    });
    this.desktop = new Desktop(displays, () => {
      for (const feed of this.#feeds.values()) feed.changed();
    });
    for (const display of displays) {
      this.#feeds.set(display.id, new FrameFeed(display, (g) => this.desktop.paint(g, display)));
    }
    this.link = new SignallingLink(address.signalling, address.clientId, address.token, {
      registered: resolve,
      refused: (reason) => reject(new Error(`The service refused the computer: ${reason}`)),
      request: (request) => this.#admit(request),
      offer: (viewerId, sdp) => this.#sessions.get(viewerId)?.peer.take(sdp),
      candidate: (viewerId, candidate) => {
        this.#sessions.get(viewerId)?.peer.addCandidate(candidate);
      },
      ended: (viewerId) => {
        for (const session of [...this.#sessions.values()]) {
          if (viewerId === null || session.request.viewerId === viewerId) this.leave(session);
        }
      },
    });
  }

  change(options: Partial<ComputerOptions>): void {
    Object.assign(this.options, options);
  }

  look(): Sight {
    const { displays, pointer, keyboard, heldButtons } = this.desktop;
    const texts: Sight['texts'] = {};
    const places: Sight['places'] = {};
    for (const { id: displayId, windows } of displays) {
      for (const { widgets, x, y } of windows) {
        for (const widget of widgets) {
          const { name, area } = widget;
          places[name] = {
            displayId,
            x: x + area.x + area.width / 2,
            y: y + area.y + area.height / 2,
          };
          if (widget instanceof TextField) texts[name] = widget.text;
        }
      }
    }
    const viewers = [...this.#sessions.values()].map(({ request, peer, displayId }) => {
      return { viewerId: request.viewerId, channels: peer.channels, displayId };
    });
    return { viewers, texts, places, pointer, heldKeys: keyboard.held, heldButtons };
  }

  displayOf(id: number): Display {
    const { displays } = this.desktop;
    const display = displays.find((candidate) => candidate.id === id) ?? displays[0];
    if (!display) throw new Error('The computer has no display.');
    return display;
  }

  feedOf(id: number): FrameFeed {
    const feed = this.#feeds.get(id);
    if (!feed) throw new Error(`There is no display ${id}.`);
    return feed;
  }

  record(viewerId: string, channel: string, message: string | Uint8Array): void {
    const content = typeof message === 'string' ? JSON.parse(message) : message.length;
    this.received.push({ viewerId, channel, message: content });
  }

  tellAll(message: { type: string } & Record<string, unknown>): void {
    for (const session of this.#sessions.values()) session.say(message);
  }

  leave(session: ViewerSession): void {
    const { viewerId } = session.request;
    if (this.#sessions.get(viewerId) === session) this.#sessions.delete(viewerId);
    session.close();
  }

  async #admit(request: ConnectionRequest): Promise<void> {
    const earlier = this.#sessions.get(request.viewerId);
    if (earlier) this.leave(earlier);
    const session = new ViewerSession(this, request);
    this.#sessions.set(request.viewerId, session);
    await session.peer.take(request.sdp);
    this.link.accept(request);
  }
}
