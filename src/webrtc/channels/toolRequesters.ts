// Work that the host does on request and that takes a while: a telemetry report, a script, an
// installation, an inventory. Each answer finds its question by the request ID.
import type { InstallMode } from '#/api/auditLog';
import { plainErrorText } from './clixml';
import type { HostMessage, InstallSource, ToolRequest } from './hidMessages';
import type { SendText } from './serveChannel';

/** Why there is no answer: the request never left, or it did, and then time or the connection ran out. */
type Silence = 'unsent' | 'late' | 'lost';

/** What was asked for may have been done all the same, unless the request never left. */
export class Unanswered extends Error {
  readonly why: Silence;

  constructor(message: string, why: Silence) {
    super(message);
    this.why = why;
  }
}

type Waiting<Result> = {
  resolve: (result: Result) => void;
  reject: (error: Error) => void;
  timer: ReturnType<typeof setTimeout>;
};

type Kind<Result> = {
  idPrefix: string;
  unavailable: string;
  tooLate: string;
  /** The result that an answer of this kind holds; nothing for any other message. */
  read: (message: HostMessage) => Result | undefined;
};

class ToolRequester<Result> {
  readonly #send: SendText;
  readonly #kind: Kind<Result>;
  readonly #pending = new Map<string, Waiting<Result>>();
  #sequence = 0;

  constructor(send: SendText, kind: Kind<Result>) {
    this.#send = send;
    this.#kind = kind;
  }

  /** True when the message was an answer of this kind, also to a question that nobody asks any more. */
  handleMessage(message: HostMessage): boolean {
    const result = this.#kind.read(message);
    if (result === undefined || !('requestId' in message)) return false;
    const waiting = this.#take(message.requestId);
    if (message.error) waiting?.reject(new Error(message.error));
    else waiting?.resolve(result);
    return true;
  }

  cancelAll(reason = 'Session terminée.'): void {
    for (const requestId of [...this.#pending.keys()]) {
      this.#take(requestId)?.reject(new Unanswered(reason, 'lost'));
    }
  }

  protected ask(limitMs: number, build: (requestId: string) => ToolRequest): Promise<Result> {
    this.#sequence += 1;
    const requestId = `${this.#kind.idPrefix}-${this.#sequence}`;
    return new Promise((resolve, reject) => {
      if (!this.#send(JSON.stringify(build(requestId)))) {
        reject(new Unanswered(this.#kind.unavailable, 'unsent'));
        return;
      }
      const timer = setTimeout(() => {
        this.#take(requestId)?.reject(new Unanswered(this.#kind.tooLate, 'late'));
      }, limitMs);
      this.#pending.set(requestId, { resolve, reject, timer });
    });
  }

  #take(requestId: string): Waiting<Result> | undefined {
    const waiting = this.#pending.get(requestId);
    clearTimeout(waiting?.timer);
    this.#pending.delete(requestId);
    return waiting;
  }
}

export class TelemetryRequester extends ToolRequester<string> {
  constructor(send: SendText) {
    super(send, {
      idPrefix: 'tele',
      unavailable: 'Canal indisponible pour la requête de télémétrie.',
      tooLate: 'Délai dépassé pour la télémétrie de la machine hôte.',
      read: (message) =>
        message.type === 'telemetry_result' ? (message.telemetry ?? '') : undefined,
    });
  }

  request(limitMs = 40_000): Promise<string> {
    return this.ask(limitMs, (requestId) => ({ type: 'collect_telemetry', requestId }));
  }
}

export type RemoteCommandResult = { exit: number; stdout: string; stderr: string };

export class ScriptRequester extends ToolRequester<RemoteCommandResult> {
  constructor(send: SendText) {
    super(send, {
      idPrefix: 'run',
      unavailable: "Canal indisponible pour l'exécution du script.",
      tooLate: "Délai dépassé pour l'exécution du script sur la machine hôte.",
      read: (message) => {
        if (message.type !== 'run_script_result') return undefined;
        const result = commandResult(message);
        return { ...result, stderr: plainErrorText(result.stderr) };
      },
    });
  }

  request(shell: string, script: string, limitMs: number): Promise<RemoteCommandResult> {
    return this.ask(limitMs, (requestId) => ({
      type: 'run_approved_script',
      requestId,
      shell,
      script,
    }));
  }
}

export class InstallRequester extends ToolRequester<RemoteCommandResult> {
  constructor(send: SendText) {
    super(send, {
      idPrefix: 'install',
      unavailable: "Canal indisponible pour l'installation.",
      tooLate: "Délai dépassé pour l'installation sur la machine hôte.",
      read: (message) =>
        message.type === 'install_app_result' ? commandResult(message) : undefined,
    });
  }

  /** `packageId` is the installer's path on the host, `sha256` carries a silent installer's arguments. */
  request(
    source: InstallSource,
    packageId: string,
    sha256 = '',
    limitMs = 660_000,
  ): Promise<RemoteCommandResult> {
    return this.ask(limitMs, (requestId) => ({
      type: 'install_app',
      requestId,
      source,
      packageId,
      sha256,
      mode: deriveInstallMode(source),
    }));
  }
}

function deriveInstallMode(source: InstallSource): InstallMode {
  return source === 'host_file_interactive' ? 'interactive' : 'silent';
}

/** Gives the inventory as JSON text. */
export class InventoryRequester extends ToolRequester<string> {
  constructor(send: SendText) {
    super(send, {
      idPrefix: 'inv',
      unavailable: "Canal indisponible pour la requête d'inventaire.",
      tooLate: "Délai dépassé pour l'inventaire de la machine hôte.",
      read: (message) => (message.type === 'inventory_report' ? (message.data ?? '{}') : undefined),
    });
  }

  request(limitMs = 90_000): Promise<string> {
    return this.ask(limitMs, (requestId) => ({ type: 'collect_inventory', requestId }));
  }
}

function commandResult({
  exit = -1,
  stdout = '',
  stderr = '',
}: Partial<RemoteCommandResult>): RemoteCommandResult {
  return { exit, stdout, stderr };
}
