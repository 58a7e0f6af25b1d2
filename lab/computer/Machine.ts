// What is inside the computer's case: its displays, its programs, its disk. A restart makes a new
// one around the same disk.
import { Annotations } from './Annotations.ts';
import { Clipboard, type CopyListener } from './Clipboard.ts';
import { ElevationPrompt } from './covers/ElevationPrompt.ts';
import { SecurityScreen } from './covers/SecurityScreen.ts';
import { SignInScreen } from './covers/SignInScreen.ts';
import { AppWindow } from './desktop/AppWindow.ts';
import { type Cover, Desktop } from './desktop/Desktop.ts';
import type { Display } from './desktop/Display.ts';
import { furnish } from './desktop/furnish.ts';
import { PushButton } from './desktop/PushButton.ts';
import { paintRunner } from './desktop/runner.ts';
import { drawSamplePicture } from './desktop/wallpaper.ts';
import { watermark } from './desktop/watermark.ts';
import type { FileTree } from './inside/FileTree.ts';
import { type Program, SOFTWARE, USER } from './inside/facts.ts';
import { NotDone, Processes } from './inside/Processes.ts';
import type { ScriptResult } from './inside/runScript.ts';
import { FrameFeed } from './media/FrameFeed.ts';
import type { ComputerOptions } from './options.ts';

/**
 * Holds the state of one simulated computer and wires its parts together with callbacks. A change
 * on the desktop or in the annotations runs #redraw, which tells each display's FrameFeed, and a
 * feed paints through desktop.paint. One cover at a time lies over the desktop: the elevation
 * prompt, the security screen and the sign-in screen all go through show(), which swaps it and
 * reports secured(). Choosing Lock or signing in on the screen is only reported as an event; the
 * locked state changes when lock() or unlock() is called. switchOff() ends the clock and the
 * feeds.
 */
interface MachineEvents {
  copied: CopyListener;
  sound(): void;
  /** A secure screen came up or went away. */
  secured(): void;
  lock(): void;
  /** Somebody gave the right password on the sign-in screen itself. */
  signedIn(): void;
}

type SignInResult = { ok: true } | { ok: false; reason: string };

/** Few local accounts are given a full name. */
export const ACCOUNTS = [
  USER,
  { username: 'frontdesk', display: 'Front desk' },
  { username: 'storeroom', display: '' },
] as const;

export class Machine {
  readonly clipboard: Clipboard;
  readonly desktop: Desktop;
  readonly annotations: Annotations;
  readonly files: FileTree;
  readonly processes = new Processes();
  /**
   * A copy, because install() adds to it. Adding to SOFTWARE itself would carry the programs over
   * into the machine that a restart makes.
   */
  readonly software: Program[] = [...SOFTWARE];
  /** Whom the displays name as looking on, by viewer. */
  readonly watermarks = new Map<string, string>();
  /** Who sees the displays now, as the taskbar says it. */
  visitors: readonly string[] = [];
  readonly #options: ComputerOptions;
  readonly #events: MachineEvents;
  /**
   * One feed for each display that furnish() gave, by display id. The map is not changed after
   * construction.
   */
  readonly #feeds: ReadonlyMap<number, FrameFeed>;
  readonly #clock: NodeJS.Timeout;
  #locked = false;
  #approved = 0;

  constructor(options: ComputerOptions, files: FileTree, events: MachineEvents) {
    this.files = files;
    this.#options = options;
    this.#events = events;
    this.clipboard = new Clipboard(events.copied);
    const displays = furnish(this.clipboard, {
      copyText: () => this.clipboard.copyText('Copied on the remote computer'),
      copyImage: () => this.clipboard.copyImage(drawSamplePicture()),
      playSound: events.sound,
      changeSettings: () => this.show(new ElevationPrompt('Office settings')),
    });
    // #redraw walks #feeds, which is set further down, so this callback must not run before the
    // constructor gets there.
    this.desktop = new Desktop(displays, () => this.#redraw());
    this.annotations = new Annotations(() => this.#redraw());
    // The overlays read watermarks and visitors when they paint. Changing either asks for no
    // redraw by itself; the clock's tick below does so within a second.
    this.desktop.overlays.push(
      (g, display) => this.annotations.paint(g, display),
      (g, display) => watermark(g, display, [...this.watermarks.values()].join(' · ')),
      (g, display) => display.paintVisitors(g, this.visitors),
      (g, { width }) => options.restless && paintRunner(g, width),
    );
    this.#feeds = new Map(
      displays.map((display) => {
        return [display.id, new FrameFeed(display, (g) => this.desktop.paint(g, display), options)];
      }),
    );
    // The taskbar's clock shows seconds.
    this.#clock = setInterval(() => {
      this.desktop.stir();
      this.#redraw();
    }, 1000);
  }

  get locked(): boolean {
    return this.#locked;
  }

  /** A program asks for an administrator. */
  get asksForElevation(): boolean {
    return this.desktop.cover?.secure === 'prompt';
  }

  /** What is typed now may be a password. */
  get takesSecrets(): boolean {
    // True for every cover that sets `secure`, the elevation prompt included, and false for a
    // plain cover or none.
    return this.desktop.cover?.secure !== undefined;
  }

  displayOf(id: number): Display {
    const { displays } = this.desktop;
    // An unknown id falls back to the first display, so a caller that keeps the id must take it
    // from the result. feedOf() throws for the same id instead.
    const display = displays.find((candidate) => candidate.id === id) ?? displays[0];
    if (!display) throw new Error('The computer has no display.');
    return display;
  }

  feedOf(id: number): FrameFeed {
    const feed = this.#feeds.get(id);
    if (!feed) throw new Error(`There is no display ${id}.`);
    return feed;
  }

  answerElevation(allowed: boolean): void {
    // Without a prompt an answer does nothing, so a late or repeated one can't clear another
    // cover, such as the sign-in screen.
    if (!this.asksForElevation) return;
    if (allowed) {
      this.#approved += 1;
      this.desktop.noteOn('Change settings…', `changed ${this.#approved} ×`);
    }
    this.show(null);
  }

  showSecurityScreen(): void {
    // The security screen would replace the sign-in screen, and dismissing it would leave a bare
    // desktop while #locked is still true.
    if (this.#locked) return;
    const choices = [{ label: 'Lock', act: () => this.#events.lock() }];
    this.show(new SecurityScreen(choices, () => this.show(null)));
  }

  lock(): void {
    this.#locked = true;
    // Whoever tries the lab has no other way to know it.
    const hint = `The password is ${this.#options.password}`;
    this.show(
      new SignInScreen(ACCOUNTS, hint, (username, password) => {
        const { ok } = this.signIn(username, password);
        if (ok) this.#events.signedIn();
        return ok;
      }),
    );
  }

  /**
   * Only checks, and leaves #locked as it is. All accounts share one password and an empty
   * username passes too; "nobody" with the right password gets the same reason as "frontdesk" with
   * a wrong one.
   */
  signIn(username: string, password: string): SignInResult {
    const known = username === '' || ACCOUNTS.some((account) => account.username === username);
    if (!known || password !== this.#options.password)
      return { ok: false, reason: 'wrong_password' };
    return { ok: true };
  }

  unlock(): void {
    this.#locked = false;
    this.show(null);
  }

  /** Lays something over the desktop, or clears it. */
  show(cover: Cover | null): void {
    // The cover is set before the event goes out, so a listener that reads takesSecrets or
    // asksForElevation sees the new state.
    this.desktop.cover = cover;
    this.#events.secured();
  }

  /** Gives what the installer wrote; an interactive one opens its window for the viewer. */
  install(path: string, silentArguments: string | null): ScriptResult {
    const installer = this.files.find(path);
    if (installer?.kind !== 'file') throw new NotDone(`There is no file "${path}".`);
    // Cuts off only the last extension: "scan.tool.exe" becomes "scan.tool", and a name without a
    // dot stays whole.
    const name = installer.name.replace(/\.\w+$/, '');
    const finish = () => {
      // Installing the same name twice keeps one entry, whether it came from an installer or was
      // there from the start.
      if (this.software.some((program) => program.name === name)) return;
      this.software.unshift({ name, version: '1.0', publisher: 'Unknown' });
    };
    // Null alone means interactive; an empty string is still a silent installation.
    if (silentArguments !== null) {
      const stdout = `${installer.name} ${silentArguments}`;
      // Returns before finish(), so a failed installation leaves the software list untouched.
      if (name.startsWith('broken'))
        return { exit: 1603, stdout, stderr: 'No scanner is attached.' };
      finish();
      return { exit: 0, stdout: `${stdout}\nInstalled.`, stderr: '' };
    }
    const button = new PushButton('Finish', { x: 130, y: 94, width: 300, height: 76 }, () => {
      finish();
      // `window` is declared below. That works because this runs on a press of the button, when
      // the constant has long been set.
      this.desktop.close(window);
    });
    button.note = 'puts it on this computer';
    const area = { x: 560, y: 360, width: 560, height: 220 };
    const window = new AppWindow(`Install ${name}`, area, [button]);
    this.desktop.open(window);
    // Comes back while the window is still open, so exit 0 here doesn't say that the program is
    // installed.
    return { exit: 0, stdout: '', stderr: '' };
  }

  switchOff(): void {
    // A running interval would keep this machine in memory and go on redrawing it.
    clearInterval(this.#clock);
    for (const feed of this.#feeds.values()) feed.stop();
  }

  #redraw(): void {
    for (const feed of this.#feeds.values()) feed.changed();
  }
}
