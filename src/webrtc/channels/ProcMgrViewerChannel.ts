// The viewer's end of the "procs" channel: a computer's processes and services, and what may be done
// to them.
import { asList, asNumber, asObject, asText, parseJson } from '#/common/json';
import { FragmentJoiner } from './FragmentJoiner';
import {
  isServiceStartupMode,
  type ProcessEntry,
  type ServiceAction,
  type ServiceEntry,
  type ServiceStartupMode,
} from './processesAndServices';
import type { SendText } from './serveChannel';

const PROCS_CAP_SVC_STARTUP = 'svc_startup';

type ProcMgrRequest =
  | { t: 'list_procs' | 'list_svcs' }
  | { t: 'kill'; pid: number; viewerId: string }
  | { t: 'svc'; name: string; action: ServiceAction; viewerId: string }
  | { t: 'svc_startup'; name: string; startup: ServiceStartupMode };

export type ServiceStartupChange = {
  previous: ServiceStartupMode | null;
  startup: ServiceStartupMode;
};

type ProcMgrEvents = {
  onProcs: (list: ProcessEntry[]) => void;
  onSvcs: (list: ServiceEntry[], abilities: { startupEditable: boolean }) => void;
  /** `request` is the type of the request that succeeded, `target` what it acted on. */
  onOk: (request: string, target: string, change?: ServiceStartupChange) => void;
  onError: (request: string, message: string) => void;
};

export class ProcMgrViewerChannel {
  readonly #sendText: SendText;
  readonly #events: ProcMgrEvents;
  readonly #fragments = new FragmentJoiner();
  #disposed = false;

  constructor(send: SendText, events: ProcMgrEvents) {
    this.#sendText = send;
    this.#events = events;
  }

  requestProcs(): void {
    this.#send({ t: 'list_procs' });
  }

  requestSvcs(): void {
    this.#send({ t: 'list_svcs' });
  }

  kill(pid: number, viewerId: string): void {
    this.#send({ t: 'kill', pid, viewerId });
  }

  /** False when nothing was sent: then no answer will come. */
  svcAction(name: string, action: ServiceAction, viewerId: string): boolean {
    return this.#send({ t: 'svc', name, action, viewerId });
  }

  /** As `svcAction`. */
  svcStartup(name: string, startup: string): boolean {
    return isServiceStartupMode(startup) && this.#send({ t: 'svc_startup', name, startup });
  }

  onString(text: string): void {
    const message = this.#disposed ? undefined : asObject(parseJson(text));
    switch (message?.t) {
      case 'frag': {
        const whole = this.#fragments.add(message);
        if (whole !== undefined) this.onString(whole);
        break;
      }
      case 'procs': {
        const list = asList(message.list);
        if (list) this.#events.onProcs(list.flatMap(readProcess));
        break;
      }
      case 'svcs': {
        const list = asList(message.list);
        const startupEditable = asList(message.caps)?.includes(PROCS_CAP_SVC_STARTUP) ?? false;
        if (list) this.#events.onSvcs(list.flatMap(readService), { startupEditable });
        break;
      }
      case 'ok': {
        const request = asText(message.for) ?? '';
        const target = asText(message.target) ?? asNumber(message.target)?.toString() ?? '';
        const { startup, previous } = message;
        if (request === 'svc_startup' && isServiceStartupMode(startup)) {
          this.#events.onOk(request, target, {
            previous: isServiceStartupMode(previous) ? previous : null,
            startup,
          });
        } else {
          this.#events.onOk(request, target);
        }
        break;
      }
      case 'error':
        this.#events.onError(asText(message.for) ?? '', asText(message.msg) ?? 'Erreur inconnue.');
        break;
    }
  }

  dispose(): void {
    this.#disposed = true;
    this.#fragments.reset();
  }

  #send(request: ProcMgrRequest): boolean {
    return !this.#disposed && this.#sendText(JSON.stringify(request));
  }
}

function readProcess(value: unknown): ProcessEntry[] {
  const entry = asObject(value);
  const pid = asNumber(entry?.pid);
  const name = asText(entry?.name);
  if (!entry || pid === undefined || name === undefined) return [];
  return [{ pid, name, cpu: asNumber(entry.cpu) ?? 0, mem: asNumber(entry.mem) ?? 0 }];
}

function readService(value: unknown): ServiceEntry[] {
  const entry = asObject(value);
  const name = asText(entry?.name);
  if (!entry || name === undefined) return [];
  return [
    {
      name,
      displayName: asText(entry.displayName) ?? name,
      status: asText(entry.status) ?? '',
      startType: asText(entry.startType) ?? 'Unknown',
      stopLocked: entry.stopLocked === true,
      restartLocked: entry.restartLocked === true,
      startLocked: entry.startLocked === true,
    },
  ];
}
