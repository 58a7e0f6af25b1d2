// Tells the user by a notification when a viewer joins or leaves, and takes those notifications back
// when the sharing run is over. Nothing here fails: the first trouble is logged, and no later one.
import { DEVICE_CTX } from '#/build/deviceClass';
import { translate } from '#/i18n/i18n';
import {
  createQuietChannel,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import type { QuietChannel } from '#/platform/notifications/notificationTypes';
import {
  SESSION_CONNECT_CHANNEL_ID,
  SESSION_CONNECT_CHANNEL_NAME,
  SESSION_EVENTS_CHANNEL_ID,
  SESSION_EVENTS_CHANNEL_NAME,
} from '#/push/channels';
import { type SessionEvent, sessionEventModeKey } from './sessionEvents';

const SESSION_EVENT_NOTIFICATION_TYPE = 'sessionEvent';

/** Android may show a notice only after it was withdrawn, so it is withdrawn once more. */
const LATE_DISMISS_MS = 1500;
/** Android drops an app's further notices once a few dozen lie in the shade. */
const NOTICES_KEPT = 10;

const KINDS = {
  viewerJoined: {
    title: 'sessionEvents.joinedNotifTitle',
    channel: { id: SESSION_CONNECT_CHANNEL_ID, name: SESSION_CONNECT_CHANNEL_NAME, popsUp: true },
  },
  viewerLeft: {
    title: 'sessionEvents.leftNotifTitle',
    channel: { id: SESSION_EVENTS_CHANNEL_ID, name: SESSION_EVENTS_CHANNEL_NAME, popsUp: false },
  },
} as const;

const defaultSessionEventEnv = {
  ensureChannel: createQuietChannel,
  schedule: postNotice,
  dismiss: withdrawNotice,
};

export class SessionEventNotifier {
  readonly #env: typeof defaultSessionEventEnv;
  #isEnded = false;
  #hasWarned = false;
  /** By viewer, what was said of them last. Each gives its notice's ID, or null. */
  readonly #posts = new Map<string, Promise<string | null>>();
  readonly #channels = new Map<string, Promise<void>>();

  constructor(env = defaultSessionEventEnv) {
    this.#env = env;
  }

  beginSession(): void {
    this.#isEnded = false;
  }

  endSession(): void {
    this.#isEnded = true;
  }

  notify(event: SessionEvent): void {
    if (this.#isEnded || event.kind === 'shareModeChanged') return;
    const { kind, viewerId, label } = event;
    const { title, channel } = KINDS[kind];
    const name = label || translate('sessionEvents.unknownViewer');
    const modeKey = sessionEventModeKey(event);
    const post = this.#ensure(channel).then(() =>
      this.#env.schedule({
        channelId: channel.id,
        title: translate(title, { name, context: DEVICE_CTX }),
        body: modeKey ? translate(modeKey) : undefined,
        data: { type: SESSION_EVENT_NOTIFICATION_TYPE, kind, viewerId },
      }),
    );
    const posted = post.catch((error) => this.#warn('notification non postée', error));
    // What was said before would go on being said for as long as the phone is shared.
    void this.#takeBack(viewerId);
    this.#posts.set(viewerId, posted);
    const [oldest] = this.#posts.keys();
    if (oldest && this.#posts.size > NOTICES_KEPT) void this.#takeBack(oldest);
  }

  /** Withdraws what was posted so far, also what is still on its way, and nothing that comes later. */
  async clear(): Promise<void> {
    await Promise.all([...this.#posts.keys()].map((viewerId) => this.#takeBack(viewerId)));
  }

  #ensure(channel: QuietChannel): Promise<void> {
    const known = this.#channels.get(channel.id);
    if (known) return known;
    const made = this.#env.ensureChannel(channel);
    this.#channels.set(channel.id, made);
    made.catch(() => this.#channels.delete(channel.id));
    return made;
  }

  async #takeBack(viewerId: string): Promise<void> {
    const post = this.#posts.get(viewerId);
    this.#posts.delete(viewerId);
    const id = await post;
    if (!id) return;
    await this.#withdraw(id);
    setTimeout(() => void this.#withdraw(id), LATE_DISMISS_MS);
  }

  async #withdraw(id: string): Promise<void> {
    await this.#env.dismiss(id).catch((error) => this.#warn('retrait échoué', error));
  }

  #warn(what: string, error: unknown): null {
    if (!this.#hasWarned) console.warn(`[sessionEventNotification] ${what}:`, error);
    this.#hasWarned = true;
    return null;
  }
}

export const sessionEventNotifier = new SessionEventNotifier();
