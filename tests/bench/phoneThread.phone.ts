// What phone.ts runs in Android's own engine: a phone's one JavaScript thread, on which messages, display
// frames, timers and touches wait for each other. The app's functions really run, on a clock of the model's
// own; each takes as long as it did when it was timed, times what a phone is slower.
import { DeviceEventEmitter } from 'react-native';
import { bytesToBase64 } from '#/common/base64';
import type { Binary } from '#/common/binary';
import { Store } from '#/common/Store';
import { TransferList } from '#/files/panel/TransferList';
import { createMobileFileInvoke } from '#/files/phone/MobileFileInvoke';
import { paintView } from '#/platform/picture/paintView';
import { readImage } from '#/platform/picture/readImage';
import { createPeerConnection } from '#/platform/webrtc/webrtc';
import { LatestFrame } from '#/session/picture/LatestFrame';
import { CallbackSlots } from '#/webrtc/CallbackSlots';
import { FileLink } from '#/webrtc/files/FileLink';
import { SessionChannels } from '#/webrtc/SessionChannels';
import type { Figure } from './Figure';

/** From enginePhone.js. */
declare const phone: {
  /** Calls back in the engine's next turn, after all that promises still do in this one. */
  endTurn(next: () => void): void;
  modules: Record<string, object | null>;
  quiet(known: object): object;
  bring(letters: Uint8Array): string;
  handOver(text: string): Uint8Array;
};
declare function print(text: string): void;
declare function quit(): void;

/** A middle-class phone beside the machine that measures. */
const SLOWER = 2;
const KiB = 1024;
const PIECE_BYTES = 64 * KiB;
const FILE_BYTES = 100 * KiB * KiB;
/**
 * 12,500 bytes a millisecond, so a piece of 64 KiB keeps the line busy for 5.24 ms.
 */
const LINE_BYTES_A_MS = 100_000_000 / 8 / 1000;
/**
 * Room for 128 pieces that the app has not confirmed yet.
 */
const MOST_ON_THE_WAY = 8 * KiB * KiB;
const WRITE_MS = 1;
const SECONDS = 20;
const FRAMES_A_SECOND = 30;
const DISPLAY_MS = 1000 / 60;
/**
 * About 4.4 display frames, so touches in a row fall on different points between two frames.
 */
const TOUCH_EVERY_MS = 73;
const TASKS_A_ROUND = 25;

type Task = { at: number; kind: string; work: () => void };
/**
 * Kept before `Thread` puts the model's clock in place of `Date.now`; tasks are timed by the real
 * one.
 */
const realNow = Date.now;

/** How long each kind of task took, in rounds: a quick one tells what a busy machine hides. */
class Stopwatch {
  readonly #rounds = new Map<string, { tasks: number; ms: number }[]>();

  note(kind: string, ms: number): void {
    const rounds = this.#rounds.get(kind) ?? [];
    this.#rounds.set(kind, rounds);
    const last = rounds.at(-1);
    // `Date.now` counts whole milliseconds, so one short task may read 0. The mean of 25 tells
    // more. Only the last round may hold fewer, and it is divided by its own count.
    if (!last || last.tasks === TASKS_A_ROUND) rounds.push({ tasks: 1, ms });
    else Object.assign(last, { tasks: last.tasks + 1, ms: last.ms + ms });
  }

  costs(): Record<string, number> {
    const quick = (rounds: { tasks: number; ms: number }[]) => {
      // Takes the mean a quarter of the way up from the quickest round: of 8 rounds the third
      // quickest. Rounds that the machine disturbed sort to the end and don't count.
      const means = rounds.map(({ tasks, ms }) => ms / tasks).sort((a, b) => a - b);
      return means[Math.floor(means.length / 4)] ?? 0;
    };
    return Object.fromEntries([...this.#rounds].map(([kind, rounds]) => [kind, quick(rounds)]));
  }
}

/**
 * A queue of tasks in order of time, and a clock that moves only by them. Making one replaces the
 * global clock and timers, so the newest thread owns them and an older one must have finished by
 * then.
 */
class Thread {
  now = 0;
  longestWait = 0;
  readonly watch = new Stopwatch();
  readonly #costs: Record<string, number>;
  #tasks: Task[] = [];

  constructor(costs: Record<string, number>) {
    this.#costs = costs;
    Date.now = () => this.now;
    let timers = 0;
    const running = new Set<number>();
    const after = (ms: number, work: () => void) => {
      timers += 1;
      const timer = timers;
      running.add(timer);
      // A cleared timer leaves its task in the queue; `delete` then returns false and the work is
      // skipped.
      this.post(this.now + ms, 'timer', () => running.delete(timer) && work());
      return timer;
    };
    Object.assign(globalThis, {
      setTimeout: (work: () => void, ms = 0) => after(ms, work),
      clearTimeout: (timer: number) => running.delete(timer),
      // Waits for the next beat of the display: asked at 20 ms, it comes 13.3 ms later, at 33.3
      // ms. Asked right on a beat, it waits a whole frame.
      requestAnimationFrame: (work: (time: number) => void) =>
        after(DISPLAY_MS - (this.now % DISPLAY_MS), () => work(this.now)),
    });
  }

  /**
   * Goes behind every task due at the same time or earlier, so that things posted for one moment
   * happen in the order they were posted.
   */
  post(at: number, kind: string, work: () => void): void {
    const before = this.#tasks.findLastIndex((task) => task.at <= at);
    this.#tasks.splice(before + 1, 0, { at, kind, work });
  }

  /** Goes on with the task that runs, under a kind of its own. */
  goOn(kind: string, work: () => void): void {
    // Goes ahead of all that waits, even if overdue, so nothing slips in between the two halves;
    // only their costs are noted apart.
    this.#tasks.unshift({ at: this.now, kind, work });
  }

  async run(isOver: () => boolean): Promise<void> {
    while (!isOver()) {
      const task = this.#tasks.shift();
      // `touch` always posts its successor, so once a scene has touches the queue doesn't run dry.
      // A stalled scene is then caught by the limit of ten minutes on the model's clock.
      if (!task || this.now > 600_000) throw new Error('The model has come to a standstill.');
      // An idle thread jumps ahead to the task; a late task starts now. One due at 100 when the
      // clock shows 130 has waited 30 ms.
      this.now = Math.max(this.now, task.at);
      const startedAt = realNow();
      task.work();
      // Lets the promises that the task set off do their work first, so that it counts towards
      // this task.
      await new Promise<void>(phone.endTurn);
      this.watch.note(task.kind, realNow() - startedAt);
      // The real time is only noted; the clock moves by the cost known beforehand. A kind that
      // took 3 ms here takes 6 on the phone, and one without a known cost takes none.
      this.now += SLOWER * (this.#costs[task.kind] ?? 0);
    }
  }

  /** A finger comes down again and again, at no steady moment of the display. */
  touch(at = TOUCH_EVERY_MS): void {
    // The wait is counted from when the finger came down, and so is the next touch: one due at 73
    // that runs at 95 has waited 22 ms, and the next is still due at 146.
    this.post(at, 'touch', () => {
      this.longestWait = Math.max(this.longestWait, this.now - at);
      this.touch(at + TOUCH_EVERY_MS);
    });
  }
}

/** Who is at the other end of the line and of the disk. */
const world = {
  sessions: 0,
  hear(_text: string): void {},
  async write(_letters: number): Promise<void> {},
};

/** Reads as little as the app asks for, and decodes images with the engine's own decoder. */
function drawingLibrary(): object {
  const image = phone.quiet({ width: () => 1920, height: () => 1080 });
  const picture = phone.quiet({});
  const recorder = { beginRecording: () => picture, finishRecordingAsPicture: () => picture };
  return {
    Data: {
      // Really decodes the text, so that the engine's work on each image is part of what is timed.
      fromBase64: (text: string) => phone.quiet({ bytes: atob(text) }),
      fromBytes: () => phone.quiet({}),
    },
    Image: { MakeImageFromEncoded: () => image },
    PictureRecorder: () => phone.quiet(recorder),
    Typeface: phone.quiet({}),
    AnimatedImage: phone.quiet({}),
    SVG: phone.quiet({}),
  };
}

/** Each piece takes the disk a moment of its own thread, and then comes back to this one. */
function fileSystem(): object {
  class Path {
    exists = false;
    validatePath() {}
    create() {}
  }
  class File extends Path {
    #handle = { size: 0, offset: 0, close() {} };
    open = () => this.#handle;
    write(base64: string) {
      // Each write counts as one full piece, whatever the length of its text.
      this.#handle.size += PIECE_BYTES;
      return world.write(phone.handOver(base64).length);
    }
  }
  const folders = { cacheDirectory: 'file:///cache/', documentDirectory: 'file:///files/' };
  return phone.quiet({ ...folders, FileSystemFile: File, FileSystemDirectory: Path });
}

const webRtc = {
  peerConnectionInit: () => true,
  createDataChannel: (_peer: number, label: string) => {
    // The session's number in the tag keeps apart the channels of one connection and the next,
    // since all messages come through one global emitter: the second session's file channel is
    // `file 2`.
    return { reactTag: `${label} ${world.sessions}`, label, id: 1, readyState: 'open' };
  },
  dataChannelSend: (_peer: number, _tag: string, text: string) => world.hear(text),
};

/** Connects a session, whose far end is the model. */
function connect() {
  // Counted up before any channel is made, because the tags are built from it.
  world.sessions += 1;
  const slots = new CallbackSlots();
  const transfers = new TransferList();
  const files: FileLink[] = [];
  new SessionChannels(
    createPeerConnection({ iceServers: [], iceCandidatePoolSize: 0 }),
    slots,
    () => {},
    (channel) => {
      const onProgress = transfers.hear.bind(transfers);
      files.push(
        new FileLink(channel, 'host', createMobileFileInvoke(), { onOpen() {}, onProgress }),
      );
      return files[0] ?? { onString() {}, dispose() {} };
    },
  );
  const tell = (label: string, type: 'text' | 'binary', data: string) => {
    const reactTag = `${label} ${world.sessions}`;
    DeviceEventEmitter.emit('dataChannelReceiveMessage', { reactTag, type, data });
  };
  return { slots, tell, files };
}

/** Bytes as Java holds them: Base64, a letter a byte. */
function encoded(length: number): Uint8Array {
  // Varied bytes in place of a run of equal ones, and the same on every call: the multiplied index
  // is shifted and the array keeps its low eight bits, so index 1 gives 187.
  return phone.handOver(
    bytesToBase64(Uint8Array.from({ length }, (_, at) => (at * 2_654_435_761) >>> 13)),
  );
}

/** First to time all that happens, and then with the time that it takes a phone. */
async function play<Result extends object>(scene: (thread: Thread) => Promise<Result>) {
  // The rehearsal knows no costs, so its tasks take no time on the model's clock while the real
  // clock times them. The scene runs twice and has to build all its state anew; only the second
  // run's results are returned.
  const rehearsal = new Thread({});
  await scene(rehearsal);
  const thread = new Thread(rehearsal.watch.costs());
  return { ...(await scene(thread)), longestWait: thread.longestWait };
}

const showFrames = (bytes: number) =>
  play(async (thread) => {
    // Made before the thread runs, so that preparing it isn't charged to any task.
    const frame = encoded(bytes);
    const { slots, tell } = connect();
    const zoom = new Store({ scale: 1, tx: 0, ty: 0 });
    let drawn = 0;
    const draw = (image: Binary) => {
      readImage(image)?.dispose();
      paintView({ nativeId: 1 }, zoom, () => {});
      drawn += 1;
    };
    // Drawing goes on as a task of its own kind, so its cost is known apart from that of
    // receiving. The promise resolves only once the image is drawn.
    const frames = new LatestFrame(
      (image: Binary) =>
        new Promise<void>((resolve) => thread.goOn('drawing', () => resolve(draw(image)))),
    );
    slots.onVideoData.listen(frames.take);
    // All frames are posted ahead, one every 33.3 ms, so the sender never slows down for a phone
    // that falls behind.
    for (let at = 0; at < SECONDS * 1000; at += 1000 / FRAMES_A_SECOND) {
      thread.post(at, 'frame', () => tell('video', 'binary', phone.bring(frame)));
    }
    thread.touch();
    await thread.run(() => thread.now >= SECONDS * 1000);
    return { drawnASecond: drawn / SECONDS };
  });

const download = () =>
  play(async (thread) => {
    const piece = encoded(PIECE_BYTES);
    // All but `id` and `lineIsFreeAt` count bytes: those put on the line, those the app says it
    // received, and those that reached the disk.
    let [id, sent, confirmed, written, lineIsFreeAt] = ['', 0, 0, 0, 0];
    world.write = (letters) =>
      new Promise((done) =>
        thread.post(thread.now + WRITE_MS, 'written', () => {
          // Four letters of Base64 carry three bytes, and padding makes it slightly more: a piece
          // is 87,384 letters, which gives 65,538 and is rounded down to 65,536.
          written += Math.floor((letters * 3) / 4 / PIECE_BYTES) * PIECE_BYTES;
          done();
        }),
      );
    const { tell, files } = connect();
    // The app's side of the talk: a request starts the file, a receipt makes room for more pieces,
    // and an error ends the whole measurement.
    world.hear = (text) => {
      const message = JSON.parse(text);
      if (message.t === 'get') {
        id = message.id;
        say({ t: 'begin', name: 'a.bin', size: FILE_BYTES });
      }
      if (message.t === 'rcvd') confirmed = message.bytes;
      if (message.t === 'err') throw new Error(message.error);
      sendMore();
    };
    // Waits until the line is free, so that a text stays behind the pieces sent before it; `end`
    // falls on the same moment as the last piece and is queued after it.
    const say = (message: object) =>
      thread.post(Math.max(lineIsFreeAt, thread.now), 'text', () =>
        tell('file', 'text', JSON.stringify({ ...message, id })),
      );
    const sendMore = () => {
      // With 1 MiB confirmed, up to 9 MiB may have been sent. At the limit the loop stops until
      // the next receipt calls it again.
      while (sent < FILE_BYTES && sent - confirmed < MOST_ON_THE_WAY) {
        sent += PIECE_BYTES;
        // Pieces follow one another on the line: from 0 the first arrives at 5.24 ms, the second
        // at 10.49. All 1600 need at least 8,389 ms, which leaves the phone some 1.6 s within the
        // aim.
        lineIsFreeAt = Math.max(lineIsFreeAt, thread.now) + PIECE_BYTES / LINE_BYTES_A_MS;
        thread.post(lineIsFreeAt, 'piece', () => tell('file', 'binary', phone.bring(piece)));
        if (sent === FILE_BYTES) say({ t: 'end' });
      }
    };
    thread.touch();
    files[0]?.engine.download('a.bin', 'a.bin');
    // Can be tested for equality because `written` grows by whole pieces and the file is exactly
    // 1600 of them.
    await thread.run(() => written === FILE_BYTES);
    return { took: thread.now };
  });

async function measure(): Promise<Figure[]> {
  // The native modules have to be in place before the first scene connects.
  phone.modules.WebRTCModule = phone.quiet(webRtc);
  phone.modules.FileSystem = fileSystem();
  phone.modules.ExponentConstants = phone.quiet({ manifest: null });
  Object.assign(phone.modules, { EXDevLauncher: null, ZqrFileIo: null });
  phone.modules.RNSkiaModule = {
    install() {
      Object.assign(globalThis, { SkiaApi: drawingLibrary(), SkiaViewApi: phone.quiet({}) });
      return true;
    },
  };
  const figures: Figure[] = [];
  for (const [size, aim] of [
    [150, FRAMES_A_SECOND],
    [250, 25],
  ] as const) {
    const { drawnASecond, longestWait } = await showFrames(size * KiB);
    const frames = `frames of ${size} KiB, ${FRAMES_A_SECOND} a second`;
    figures.push(
      { what: `${frames}: drawn`, measured: drawnASecond, unit: 'frames/s', aim: `${aim}` },
      { what: `${frames}: a touch waits`, measured: longestWait, unit: 'ms', aim: 'under 50' },
    );
  }
  const { took, longestWait } = await download();
  const file = `${FILE_BYTES / KiB / KiB} MiB at 100 Mbit/s`;
  return [
    ...figures,
    { what: `${file}: take`, measured: took, unit: 'ms', aim: 'under 10,000' },
    { what: `${file}: a touch waits`, measured: longestWait, unit: 'ms', aim: 'under 100' },
  ];
}

// Failures are printed as well, and the engine is told to quit in either case.
measure()
  .then(
    (figures) => print(JSON.stringify(figures)),
    (error) => print(`${error}\n${error.stack}`),
  )
  .then(quit);
