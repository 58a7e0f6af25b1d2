// The programs and services that run on the computer, and what may be done to them.

interface Process {
  pid: number;
  name: string;
  cpu: number;
  mem: number;
}

export const STARTUP_MODES = ['automatic', 'manual', 'disabled'] as const;
type StartupMode = (typeof STARTUP_MODES)[number];

interface Service {
  name: string;
  displayName: string;
  status: 'Running' | 'Stopped' | 'Paused';
  startType: 'Automatic' | 'Manual' | 'Disabled' | 'Unknown';
  stopLocked?: boolean;
  restartLocked?: boolean;
  startLocked?: boolean;
}

/** Why something could not be done, in the computer's words. */
export class NotDone extends Error {}

const MB = 1_000_000;
/**
 * Matched by name when a process is to be ended, so a later process started under one of these
 * names is protected too.
 */
const CORE = new Set(['System', 'Registry', 'signin.exe', 'tresolva-agent.exe']);

const PROGRAMS: readonly (readonly [name: string, cpu: number, megabytes: number])[] = [
  ['System', 0.3, 12],
  ['Registry', 0, 68],
  ['signin.exe', 0, 14],
  ['tresolva-agent.exe', 2.4, 96],
  ['desktop.exe', 1.1, 184],
  ['taskbar.exe', 0.4, 72],
  ['notes.exe', 0.2, 41],
  ['orders.exe', 3.6, 318],
  ['browser.exe', 4.8, 612],
  ['browser.exe', 1.2, 244],
  ['browser.exe', 0.1, 131],
  ['mail.exe', 0.9, 227],
  ['calendar.exe', 0, 88],
  ['printqueue.exe', 0, 19],
  ['labelprinter.exe', 0.1, 36],
  ['sound.exe', 0.2, 22],
  ['search.exe', 0.6, 140],
  ['updates.exe', 0, 53],
  ['backup.exe', 1.7, 118],
  ['clipboard.exe', 0, 9],
];

const LONG = 'Northwind.Orders.Synchronisation.BackgroundWorker.Notifications.Host.exe';
/** A real computer runs hundreds, many of the same name, and some that tell nobody theirs. */
const CROWD = Array.from({ length: 260 }, (_, at): (typeof PROGRAMS)[number] => {
  // For example, 7 gives an empty name, 3 the long one, 1 "hostprocess.exe" and 2 "agent2.exe".
  // The first two tests never hit the same number.
  const name =
    at % 40 === 7 ? '' : at % 25 === 3 ? LONG : at % 2 ? 'hostprocess.exe' : `agent${at}.exe`;
  return [name, 0, 2 + (at % 9)];
});

/**
 * What is passed in more comes last and so overrides Running and Automatic.
 */
const running = (name: string, displayName: string, more: Partial<Service> = {}): Service => {
  return { name, displayName, status: 'Running', startType: 'Automatic', ...more };
};

const SERVICES: readonly Service[] = [
  running('TresolvaAgent', 'Tresolva agent', {
    stopLocked: true,
    restartLocked: true,
    startLocked: true,
  }),
  running('RpcCore', 'Remote calls', { stopLocked: true, restartLocked: true, startLocked: true }),
  running('Spooler', 'Print queue'),
  running('Dnscache', 'Name lookup cache', { stopLocked: true, restartLocked: true }),
  running('Audio', 'Sound'),
  running('Firewall', 'Firewall', { stopLocked: true, startLocked: true }),
  running('OrdersSync', 'Northwind Orders synchronisation'),
  running('LabelPrinter', 'Label printer'),
  running('Search', 'Search index'),
  running('wuauserv', 'System updates', { startType: 'Manual' }),
  running('bits', 'Background transfers', { startType: 'Manual' }),
  running('cryptsvc', 'Certificates'),
  running('Backup', 'Nightly backup', { status: 'Paused' }),
  running('msiserver', 'Installer', { status: 'Stopped', startType: 'Manual' }),
  running('Fax', 'Fax', { status: 'Stopped', startType: 'Disabled' }),
  running('Bluetooth', 'Bluetooth', { status: 'Stopped', startType: 'Manual' }),
  running('Scanner', 'Scanner', { status: 'Stopped', startType: 'Unknown' }),
];

const LONG_TITLE =
  'Collects what the other services report, and passes it on to whoever has asked for it (64 bit)';
/** Each user has some of their own, all with the same title; others have none. */
const SERVICE_CROWD = Array.from({ length: 230 }, (_, at) => {
  // Number 11 has no title, 5 the long one, and 0 the common "Sync host".
  const title = at % 30 === 11 ? '' : at % 20 === 5 ? LONG_TITLE : 'Sync host';
  // The step of 37 keeps the names distinct, which the lookup by name relies on: SyncHost_4f1a0,
  // then SyncHost_4f1c5.
  return running(`SyncHost_${(0x4f1a0 + at * 37).toString(16)}`, title, { startType: 'Manual' });
});

const START_TYPE = { automatic: 'Automatic', manual: 'Manual', disabled: 'Disabled' } as const;

export class Processes {
  /**
   * PIDs rise with the position: 4, 216, 428 and so on. Starting a process relies on the last
   * entry having the highest.
   */
  #processes: Process[] = [...PROGRAMS, ...CROWD].map(([name, cpu, megabytes], index) => {
    return { pid: 4 + index * 212, name, cpu, mem: megabytes * MB };
  });
  /**
   * Each entry is copied, because stopping a service or changing its startup writes to it, and the
   * constants serve every instance.
   */
  readonly #services = [...SERVICES, ...SERVICE_CROWD].map((service) => ({ ...service }));

  /** The load wanders a little from one look to the next. */
  list(): Process[] {
    const wave = Date.now() / 7000;
    return this.#processes.map((process) => {
      // The swing stays between 2/3 and 4/3, and the PID shifts each process to its own point of
      // the wave. An idle process stays at 0, and memory shows about 1.3 to 2.7 percent above its
      // base. The stored figures are left alone, so the changes don't add up.
      const swing = 1 + Math.sin(wave + process.pid) / 3;
      return {
        ...process,
        cpu: process.cpu * swing,
        mem: Math.round(process.mem * (1 + swing / 50)),
      };
    });
  }

  services(): Service[] {
    // Callers get copies, so that a status can be changed only through the methods below.
    return this.#services.map((service) => ({ ...service }));
  }

  /** Gives its PID. */
  start(name: string): number {
    // Four above the last entry is free, since the list is in ascending order. If the newest
    // process has ended, its PID can be given out again.
    const pid = (this.#processes.at(-1)?.pid ?? 0) + 4;
    this.#processes.push({ pid, name, cpu: (pid % 23) / 100, mem: (2 + (pid % 37)) * MB });
    return pid;
  }

  end(pid: number): void {
    const process = this.#processes.find((candidate) => candidate.pid === pid);
    if (!process) throw new NotDone(`There is no process ${pid}.`);
    if (CORE.has(process.name)) throw new NotDone(`${process.name} may not be ended.`);
    // The list is replaced rather than cut, and compared by object, so other processes of the same
    // name stay.
    this.#processes = this.#processes.filter((candidate) => candidate !== process);
  }

  act(name: string, action: string): void {
    const service = this.#service(name);
    // The locks concern stopping and restarting only; a start is refused for a disabled service
    // alone. The name lookup cache, for example, refuses both "stop" and "restart", while the
    // firewall refuses only "stop".
    const locked = action === 'stop' ? service.stopLocked : service.restartLocked;
    if (action !== 'start' && locked) throw new NotDone(`${service.displayName} is protected.`);
    if (action === 'start' && service.startType === 'Disabled') {
      throw new NotDone(`${service.displayName} is disabled.`);
    }
    service.status = action === 'stop' ? 'Stopped' : 'Running';
  }

  /** Gives the mode that held before, where it is one of the three. */
  setStartup(name: string, startup: StartupMode): StartupMode | undefined {
    const service = this.#service(name);
    // Despite its name, startLocked guards the startup mode and has no say in whether the service
    // may be started.
    if (service.startLocked) throw new NotDone(`${service.displayName} is protected.`);
    const before = service.startType;
    service.startType = START_TYPE[startup];
    // A service whose type was Unknown, such as Scanner, has no matching mode and gives undefined,
    // though the new mode is set all the same.
    return STARTUP_MODES.find((mode) => START_TYPE[mode] === before);
  }

  /**
   * Gives the stored entry itself, not a copy: the callers change the service through it. Case is
   * ignored, so "spooler" finds "Spooler".
   */
  #service(name: string): Service {
    const known = this.#services.find(
      (service) => service.name.toLowerCase() === name.toLowerCase(),
    );
    if (!known) throw new NotDone(`There is no service "${name}".`);
    return known;
  }
}
