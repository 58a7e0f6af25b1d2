// Serves the "hid" channel: tells a viewer how things stand, takes its input and does what it asks.
import { setTimeout as pause } from 'node:timers/promises';
import { inventory, liveStatistics, telemetry, USER } from '../inside/facts.ts';
import { runScript } from '../inside/runScript.ts';
import { ACCOUNTS } from '../Machine.ts';
import { type HidMessage, readHidMessage } from './hidMessages.ts';
import { ViewerInput } from './ViewerInput.ts';
import type { Host, HostMessage, Visit } from './Visit.ts';

type ToolReply = Record<string, unknown>;

const QUALITY_MS = 2000;
const SMALL_TALK = ['Thank you, I can see it.', 'Yes, that is right.', 'One moment, please.'];

export class ControlChannel {
  readonly #computer: Host;
  readonly #session: Visit;
  readonly #input: ViewerInput;
  #statistics: NodeJS.Timeout | undefined;
  #qualityReports: NodeJS.Timeout | undefined;
  #chats = 0;
  #answers = 0;

  constructor(computer: Host, session: Visit) {
    this.#computer = computer;
    this.#session = session;
    this.#input = new ViewerInput(computer, session);
  }

  greet(): void {
    const { options, machine, atSignIn, blackScreen } = this.#computer;
    this.#say({ type: 'host_info', platform: 'windows' });
    this.#say({ type: 'host_auto_accept', enabled: options.autoAccept });
    this.#say({ type: 'host_auto_login', enabled: true });
    this.#say({ type: 'reboot_capable', capable: options.canRestart });
    this.#session.sayDisplay();
    if (blackScreen) this.#say({ type: 'black_screen', on: true });
    this.#session.sayPosture();
    this.saySecurity();
    if (!atSignIn) return;
    this.#say({ type: 'prelogin_host', normalClientId: this.#computer.clientId });
    this.#say({ type: 'prelogin_accounts', accounts: ACCOUNTS, preselect: USER.username });
    if (machine.locked) this.#say({ type: 'prelogin_locked_user', ...USER });
  }

  saySecurity(): void {
    const { asksForElevation, takesSecrets } = this.#computer.machine;
    this.#say({ type: 'secure_active', active: asksForElevation });
    this.#say({ type: 'input_secure', active: takesSecrets });
  }

  receive(text: string): void {
    const message = readHidMessage(text);
    if (message) this.#serve(message);
  }

  close(): void {
    clearInterval(this.#statistics);
    clearInterval(this.#qualityReports);
    this.#input.release();
    this.#mark(null);
  }

  #mark(identity: string | null): void {
    const { watermarks, desktop } = this.#computer.machine;
    const { viewerId } = this.#session.request;
    if (identity) watermarks.set(viewerId, identity);
    else watermarks.delete(viewerId);
    desktop.changed();
  }

  #say(message: HostMessage): void {
    this.#session.say(message);
  }

  #serve(message: HidMessage): void {
    const { machine } = this.#computer;
    switch (message.type) {
      case 'hid':
        this.#input.take(message.input);
        break;
      case 'clipboard':
        if (this.#session.mayUseClipboard) machine.clipboard.receive(message.text);
        break;
      case 'chat':
        this.#chat();
        break;
      case 'watermark':
        this.#mark(message.identity);
        break;
      case 'list_displays':
        this.#session.sayDisplays();
        break;
      case 'select_display':
        this.#session.look(message.displayId);
        break;
      case 'black_screen':
        this.#computer.blacken(message.on);
        break;
      case 'view_only':
        if (message.on) this.#input.release();
        this.#session.setPosture({ viewOnly: message.on });
        break;
      case 'perm_level':
        this.#session.setPosture({ permLevel: message.level });
        break;
      case 'live_stats':
        this.#statistics = this.#repeat(
          this.#statistics,
          message.on && this.#computer.options.statisticsEveryMs,
          () => this.#sayStatistics(),
        );
        break;
      case 'quality_hud':
        this.#qualityReports = this.#repeat(this.#qualityReports, message.on && QUALITY_MS, () =>
          this.#sayQuality(),
        );
        break;
      case 'quality_manual':
        this.#session.qualityLevel = message.level;
        machine.desktop.changed();
        if (this.#qualityReports) this.#sayQuality();
        break;
      case 'mic_state':
        this.#session.speaks = message.on;
        break;
      case 'unlock-credential':
        this.#unlock(message.username, message.password);
        break;
      case 'reboot':
        this.#computer.restart();
        break;
      default:
        this.#answerTool(message);
    }
  }

  #repeat(
    timer: NodeJS.Timeout | undefined,
    everyMs: number | false,
    say: () => void,
  ): NodeJS.Timeout | undefined {
    clearInterval(timer);
    if (!everyMs) return undefined;
    say();
    return setInterval(say, everyMs);
  }

  #sayStatistics(): void {
    const { processes } = this.#computer.machine;
    const statistics = liveStatistics(processes, this.#session.bytesASecond());
    this.#say({ type: 'live_stats_snapshot', ...statistics });
  }

  #sayQuality(): void {
    const { qualityLevel } = this.#session;
    this.#say({
      type: 'quality_snapshot',
      bitrateTierIndex: 0,
      bitrateKbps: Math.round((this.#session.bytesASecond() * 8) / 1000),
      fpsTierIndex: 0,
      fpsCap: 30,
      manual: qualityLevel !== 'auto',
      manualLevel: qualityLevel,
    });
  }

  #chat(): void {
    const { options } = this.#computer;
    if (!options.chats) return;
    const text = SMALL_TALK[this.#chats % SMALL_TALK.length] ?? '';
    this.#chats += 1;
    setTimeout(() => this.#say({ type: 'chat', text }), options.answerAfterMs);
  }

  #unlock(username: string, password: string): void {
    const result = this.#computer.machine.signIn(username, password);
    this.#say({ type: 'unlock-credential-ack', ...result });
    if (result.ok) this.#computer.unlock();
  }

  /** What a tool of the viewer asks for is answered after a while, under the request's own ID. */
  async #answerTool(message: Extract<HidMessage, { requestId: string }>): Promise<void> {
    const { options } = this.#computer;
    if (options.answers === 'none') return;
    await pause(options.answerAfterMs);
    const { requestId } = message;
    const [type, work] = this.#toolOf(message);
    let reply: ToolReply;
    try {
      reply = options.answers === 'refuse' ? { error: 'The computer refuses.' } : await work();
    } catch (error) {
      reply = { error: error instanceof Error ? error.message : String(error) };
    }
    this.#answers += 1;
    if (options.losesAnswer > 0 && this.#answers % options.losesAnswer === 0) this.#session.crash();
    else this.#say({ type, requestId, ...reply });
  }

  #toolOf(
    message: Extract<HidMessage, { requestId: string }>,
  ): [type: string, work: () => ToolReply | Promise<ToolReply>] {
    const { machine } = this.#computer;
    switch (message.type) {
      case 'collect_telemetry':
        return ['telemetry_result', () => ({ telemetry: telemetry(machine.processes) })];
      case 'collect_inventory': {
        const report = () => JSON.stringify(inventory(machine.software));
        return ['inventory_report', () => ({ data: report() })];
      }
      case 'run_approved_script':
        return [
          'run_script_result',
          async () => {
            if (message.shell === 'bash') throw new Error('There is no bash on this computer.');
            return { ...(await runScript(machine, message.script)) };
          },
        ];
      case 'install_app': {
        const { source, packageId, silentArguments } = message;
        const quiet = source === 'host_file_interactive' ? null : silentArguments;
        const install = () => ({ ...machine.install(packageId, quiet) });
        return ['install_app_result', install];
      }
    }
  }
}
