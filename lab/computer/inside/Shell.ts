// The computer's command line: a handful of commands over its invented disk. It never reaches the
// machine that the lab runs on.
import type { Entry, FileTree } from './FileTree.ts';
import { HOSTNAME, USER } from './facts.ts';
import type { Processes } from './Processes.ts';

/**
 * What a shell works on and shares with whoever else holds the same world: runScript makes a new
 * Shell for a script, so a folder made there stays on the disk, while the current folder starts
 * over.
 */
export interface ShellWorld {
  files: FileTree;
  processes: Processes;
}

/**
 * What the caller must do with an answer. The shell sets no timer and touches no screen: for
 * "lines" the caller spaces the output by everyMs, and for "exit" it ends the session itself.
 */
export type Outcome =
  | { kind: 'text'; text: string }
  | { kind: 'lines'; lines: readonly string[]; everyMs: number }
  | { kind: 'clear' }
  | { kind: 'exit'; code: number };

/**
 * `words` is the rest of the line as typed, quotes included. A command that takes a path strips
 * them through `unquoted`, while `echo` keeps them.
 */
interface Command {
  help: string;
  run(words: string): Outcome;
}

/**
 * Called without arguments it gives an empty text, which is how a command succeeds silently.
 */
const text = (...lines: string[]): Outcome => ({ kind: 'text', text: lines.join('\n') });
const NOT_FOUND = 'The system cannot find the path specified.';

/**
 * The closing code 0 resets the colour, so that whatever is written next is not tinted too.
 */
const tinted = (color: number, words: string) => `\x1b[${color}m${words}\x1b[0m`;
const MOST_STARTED = 5000;

/**
 * Takes out all quotes, not just an outer pair, so a quoted path with spaces in it arrives whole
 * and bare.
 */
const unquoted = (words: string) => words.replaceAll('"', '').trim();

export class Shell {
  readonly #world: ShellWorld;
  /**
   * Only #enter changes it, and only once the new folder has been found, so the prompt and the
   * relative paths start from a folder that was there.
   */
  #folder = 'C:\\Users\\Robin';
  /** Columns and rows of whoever looks at it. */
  size = { columns: 80, rows: 24 };

  constructor(world: ShellWorld) {
    this.#world = world;
  }

  get prompt(): string {
    return `${this.#folder}>`;
  }

  run(line: string): Outcome {
    // The name ends at a space, at the line's end or just before a dot or slash, so `cd..` gives
    // `cd` and `..`, and `cd\Users` gives `cd` and `\Users`. A blank line doesn't match, and the
    // defaults leave the name empty.
    const [, name = '', words = ''] = /^\s*(\S+?)(?:$|\s+|(?=[.\\/]))(.*)$/.exec(line) ?? [];
    if (!name) return text();
    const typed = name.toLowerCase();
    // Without the check for an own key, a typed `constructor` would find what the table inherits
    // from Object and pass for a command.
    const command = Object.hasOwn(this.#commands, typed) && this.#commands[typed];
    if (!command) return text(`"${name}" is not a command here. Type help for the list.`);
    return command.run(words);
  }

  /**
   * The keys must be lower case, because `run` looks them up that way. The table is built before
   * the constructor's body sets #world, so the functions may read it only when they are called, as
   * they do. A new entry appears in `help` by itself.
   */
  readonly #commands: Record<string, Command> = {
    help: {
      help: 'shows this list',
      run: () =>
        text(
          ...Object.entries(this.#commands).map(([name, { help }]) => `${name.padEnd(10)} ${help}`),
        ),
    },
    dir: { help: 'lists a folder', run: (words) => this.#list(unquoted(words)) },
    cd: { help: 'changes the folder', run: (words) => this.#enter(unquoted(words)) },
    type: { help: 'shows a text file', run: (words) => this.#show(unquoted(words)) },
    mkdir: { help: 'makes a folder', run: (words) => this.#make(unquoted(words)) },
    echo: { help: 'repeats what follows', run: (words) => text(words || 'ECHO is on.') },
    cls: { help: 'clears the screen', run: () => ({ kind: 'clear' }) },
    ipconfig: {
      help: 'shows the network addresses',
      run: (words) =>
        words.includes('flushdns')
          ? text('', 'Successfully flushed the DNS Resolver Cache.')
          : text(
              '',
              'Ethernet:',
              '   IPv4 Address. . . . . : 192.0.2.17',
              '   Subnet Mask . . . . . : 255.255.255.0',
              '   Default Gateway . . . : 192.0.2.1',
            ),
    },
    ping: {
      help: 'asks another computer for an answer, once a second',
      // Four replies whose times alternate: 3, 4, 3 and 4 ms.
      run: (words) => ({
        kind: 'lines',
        everyMs: 1000,
        lines: Array.from(
          { length: 4 },
          (_, index) => `Reply from ${unquoted(words) || '192.0.2.1'}: time=${3 + (index % 2)}ms`,
        ),
      }),
    },
    chkdsk: {
      help: 'checks the disk, and says without a pause how far it is',
      // Quarters from 0 to 400 make 401 lines, from 0 to 100 percent in steps of 0.25. At 20 ms
      // each they take about eight seconds.
      run: () => ({
        kind: 'lines',
        everyMs: 20,
        lines: Array.from({ length: 401 }, (_, quarter) => `${quarter / 4} percent complete.`),
      }),
    },
    tasklist: {
      help: 'lists the running programs',
      // The columns are padded to fixed widths, numbers to the right. A `mem` of 52,400,000 shows
      // as 52400 K.
      run: () =>
        text(
          ...this.#world.processes
            .list()
            .map(({ name, pid, mem }) =>
              [
                name.padEnd(24),
                `${pid}`.padStart(6),
                `${Math.round(mem / 1000)} K`.padStart(12),
              ].join(' '),
            ),
        ),
    },
    start: {
      help: 'starts a program, or with a number so many of it',
      run: (words) => this.#start(words),
    },
    color: {
      help: 'writes in colours and with accents',
      run: () => text(`${tinted(31, 'rouge é')} ${tinted(32, 'grün ✓')} ${tinted(34, 'añil')}`),
    },
    whoami: {
      help: 'says who is signed in',
      run: () => text(`${HOSTNAME}\\${USER.username}`.toLowerCase()),
    },
    hostname: { help: 'says what the computer is called', run: () => text(HOSTNAME) },
    mode: {
      help: 'says how large this window is',
      // Reads `size` at the moment of the call, so whoever resizes the window must set it on the
      // shell first.
      run: () => text(`Lines: ${this.size.rows}`, `Columns: ${this.size.columns}`),
    },
    exit: {
      help: 'ends the session',
      // A missing or unreadable number becomes NaN and then 0: `exit 3` ends with 3, plain `exit`
      // with 0.
      run: (words) => ({ kind: 'exit', code: Number(words) || 0 }),
    },
  };

  #list(typed: string): Outcome {
    const path = this.#world.files.resolve(this.#folder, typed);
    const entry = this.#world.files.find(path);
    if (!entry) return text(NOT_FOUND);
    // A path to a file lists that file alone, as if it were a folder with one entry.
    const entries = entry.kind === 'folder' ? entry.entries : [entry];
    const files = entries.filter(({ kind }) => kind === 'file');
    // After the filter the second test of the kind always holds; it is there for the type checker,
    // as only files have a size.
    const size = files.reduce((sum, file) => sum + (file.kind === 'file' ? file.size : 0), 0);
    return text(
      ` Directory of ${this.#world.files.trueName(path)}`,
      '',
      ...entries.map(describe),
      `${`${files.length}`.padStart(16)} File(s) ${size.toLocaleString('en-US')} bytes`,
      `${`${entries.length - files.length}`.padStart(16)} Dir(s)`,
    );
  }

  /**
   * Without a folder it only tells the current one. A file or an unknown path leaves the current
   * folder as it was.
   */
  #enter(typed: string): Outcome {
    if (!typed) return text(this.#folder);
    const path = this.#world.files.resolve(this.#folder, typed);
    if (this.#world.files.find(path)?.kind !== 'folder') return text(NOT_FOUND);
    this.#folder = this.#world.files.trueName(path);
    return text();
  }

  #show(typed: string): Outcome {
    const entry = this.#world.files.find(this.#world.files.resolve(this.#folder, typed));
    return text(entry?.kind === 'file' ? entry.content.trimEnd() : NOT_FOUND);
  }

  /**
   * The count is 1 when it is missing, zero or no number, and at most MOST_STARTED: `start notepad
   * 3` starts three, a count of 9000 starts 5000. The answer names the first PID, and the last one
   * too if there are several.
   */
  #start(words: string): Outcome {
    const [name, count] = words.trim().split(/\s+/);
    if (!name) return text('Which program?');
    const length = Math.min(Number(count) || 1, MOST_STARTED);
    const pids = Array.from({ length }, () => this.#world.processes.start(name));
    return text(`${name} runs as PID ${pids[0]}${length > 1 ? ` to ${pids.at(-1)}` : ''}.`);
  }

  #make(typed: string): Outcome {
    const path = this.#world.files.resolve(this.#folder, typed);
    // An empty name is refused before the disk is asked to make anything.
    const made = typed !== '' && this.#world.files.makeFolder(path);
    return made ? text() : text(`"${typed}" cannot be made here.`);
  }
}

function describe(entry: Entry): string {
  // The time is in UTC and cut to the minute, not rounded.
  const time = entry.modified.toISOString().slice(0, 16).replace('T', '  ');
  const size = entry.kind === 'file' ? entry.size.toLocaleString('en-US') : '<DIR>';
  return `${time}  ${size.padStart(14)} ${entry.name}`;
}
