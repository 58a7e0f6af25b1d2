// The computer's invented disk. Names are looked up without regard to case, as Windows does.
import type { Spool } from './Spool.ts';

export interface Folder {
  kind: 'folder';
  name: string;
  modified: Date;
  entries: Entry[];
}

export interface File {
  kind: 'file';
  name: string;
  modified: Date;
  size: number;
  /** Empty unless it is a text: then its bytes are made up, or those that a viewer sent. */
  content: string;
  spool?: Spool;
}

export type Entry = Folder | File;

const DAY_MS = 86_400_000;
const MIB = 1024 * 1024;

let age = 1;
/** Each thing is a little older than the one before, so that listings look lived in. */
function someTimeAgo(): Date {
  age += 1;
  return new Date(Date.now() - (age % 997) * 1.37 * DAY_MS);
}

function folder(name: string, ...entries: Entry[]): Folder {
  return { kind: 'folder', name, modified: someTimeAgo(), entries };
}

function file(name: string, content: string | number): File {
  const text = typeof content === 'string' ? content : '';
  const size = typeof content === 'string' ? Buffer.byteLength(content) : content;
  return { kind: 'file', name, modified: someTimeAgo(), size, content: text };
}

function furnishDisk(): Folder {
  return folder(
    'C:',
    folder(
      'Program Files',
      folder('Northwind Orders', file('orders.exe', 8_412_160), file('readme.txt', 'Orders 4.2\n')),
      folder(
        'Tresolva',
        file('agent.exe', 21_053_440),
        file('agent.log', 'The agent has started.\n'),
      ),
    ),
    folder(
      'Users',
      folder(
        'Robin',
        folder('AppData', file('settings.json', '{}\n')),
        file('desktop.ini', '[.ShellClassInfo]\n'),
        folder('Desktop', file('Deliveries.csv', 'Oak boards;Arbourne\nPaper, A4;Marlow End\n')),
        folder(
          'Documents',
          file('Letter to the printer.txt', 'Dear printer,\nplease print.\n'),
          file('Plan of the office.pdf', 418_233),
          folder('Invoices', file('March.pdf', 92_114), file('April.pdf', 95_870)),
        ),
        folder(
          'Downloads',
          file('label-printer-setup.exe', 14_883_328),
          file('reader.msi', 33_177_600),
          folder('Old', file('broken-scanner.msi', 5_242_880), file('free-games.exe', 912_384)),
        ),
      ),
    ),
    folder('Windows', folder('System32', file('drivers.txt', 'All drivers are in place.\n'))),
  );
}

/** What is too large or too much for every day. */
function furnishArchive(): Folder {
  const scans = Array.from({ length: 5000 }, (_, at) =>
    file(`Scan ${at + 1}.pdf`, 20_000 + ((at * 7919) % 400_000)),
  );
  const large = [
    file('10 MiB.bin', 10 * MIB),
    file('50 MiB.bin', 50 * MIB),
    file('1 GiB.bin', 1024 * MIB),
  ];
  return folder('D:', folder('Empty'), folder('Large', ...large), folder('Scans', ...scans));
}

export class FileTree {
  readonly drives = [furnishDisk(), furnishArchive()];

  /** Puts a path together from where one stands and what one typed; ".." goes up. */
  resolve(from: string, typed: string): string {
    const hasDrive = /^[a-z]:/i.test(typed);
    const path = hasDrive
      ? typed
      : /^[\\/]/.test(typed)
        ? `${from.slice(0, 2)}${typed}`
        : `${from}\\${typed}`;
    const steps: string[] = [];
    for (const step of path.split(/[\\/]+/)) {
      if (step === '..') steps.length = Math.max(1, steps.length - 1);
      else if (step && step !== '.') steps.push(step);
    }
    return steps.length > 1 ? steps.join('\\') : `${steps[0]}\\`;
  }

  find(path: string): Entry | undefined {
    const [drive, ...steps] = path.toLowerCase().split('\\').filter(Boolean);
    let entry: Entry | undefined = this.drives.find(({ name }) => name.toLowerCase() === drive);
    for (const step of steps) {
      if (entry?.kind !== 'folder') return undefined;
      entry = entry.entries.find(({ name }) => name.toLowerCase() === step);
    }
    return entry;
  }

  /** The path as the disk writes it. */
  trueName(path: string): string {
    const steps = path.split('\\').filter(Boolean);
    const named = steps.map((_, index) => this.find(steps.slice(0, index + 1).join('\\'))?.name);
    return named.length > 1 ? named.join('\\') : `${named[0]}\\`;
  }

  /** Makes a file of this text, or of so many made-up bytes, in place of any that is there. */
  put(path: string, content: string | number): void {
    const cut = path.lastIndexOf('\\');
    const parent = this.find(path.slice(0, cut));
    if (parent?.kind !== 'folder') throw new Error(`There is no folder for "${path}".`);
    const before = this.find(path);
    parent.entries = parent.entries.filter((entry) => entry !== before);
    parent.entries.push({ ...file(path.slice(cut + 1), content), modified: new Date() });
  }

  makeFolder(path: string): boolean {
    const cut = path.lastIndexOf('\\');
    const parent = this.find(path.slice(0, cut) || path);
    if (parent?.kind !== 'folder' || this.find(path)) return false;
    parent.entries.push({
      kind: 'folder',
      name: path.slice(cut + 1),
      modified: new Date(),
      entries: [],
    });
    return true;
  }
}
