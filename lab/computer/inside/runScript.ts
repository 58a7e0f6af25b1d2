// Runs a script of a viewer in play: what it writes comes back, services really restart in the lists,
// and everything else counts as done.
import { setTimeout as pause } from 'node:timers/promises';
import { NotDone } from './Processes.ts';
import { Shell, type ShellWorld } from './Shell.ts';

/**
 * `exit` is 0 unless the script ends by `exit` with another number or by an error that nothing
 * caught. `stderr` is empty when there were no complaints.
 */
export interface ScriptResult {
  exit: number;
  stdout: string;
  stderr: string;
}

/**
 * Each block ends at its first closing brace, so braces can't be nested inside one. The `g` flag
 * is required by matchAll.
 */
const TRY = /try\s*\{([^}]*)\}\s*catch\s*\{([^}]*)\}/gi;
const BLOCK = /^\s*(if|foreach|function)\b/i;
/**
 * `Restart-Service -Name "Spooler" -Force` gives `restart` and `Spooler`; what follows the name is
 * ignored.
 */
const SERVICE = /^(start|stop|restart)-service\s+(?:-name\s+)?["']?([\w-]+)/i;
const SPEAKING = /^write-(output|host|warning|error)\s+(.*)$/i;

/** Ends the whole script, from inside a `catch` too. */
class Exit extends Error {
  readonly code: number;
  constructor(code: number) {
    super(`exit ${code}`);
    this.code = code;
  }
}

/**
 * The stream's spelling goes into the record as it stands, hence the capital in only one of them.
 */
type Complaint = { stream: 'Error' | 'warning'; text: string };

/** The form in which PowerShell hands its errors and warnings to another program. */
function asRecords(complaints: Complaint[]): string {
  if (complaints.length === 0) return '';
  const records = complaints.map(({ stream, text }) => {
    // The ampersand must come first, or it would escape the ones that the other two replacements
    // bring in.
    const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
    const end = stream === 'Error' ? '_x000D__x000A_' : '';
    return `<S S="${stream}">${escaped}${end}</S>`;
  });
  return `#< CLIXML\r\n<Objs Version="1.1.0.1" xmlns="http://schemas.microsoft.com/powershell/2004/04">${records.join('')}</Objs>`;
}

/** No condition holds here, no loop has a round and no function is called. */
function withoutBlocks(script: string): string {
  let depth = 0;
  const lines = script.split('\n').filter((line) => {
    if (depth === 0 && !BLOCK.test(line)) return true;
    // Splitting gives one piece more than there are braces, on both sides, so the difference is
    // opened minus closed. A block on one line adds 0 and only that line goes; `} else {` also
    // adds 0 and the block goes on.
    depth += line.split('{').length - line.split('}').length;
    return false;
  });
  return lines.join('\n');
}

/**
 * Blocks are removed first, then the script is cut at its try blocks, and the pieces run statement
 * by statement. Output and complaints gather across the pieces, so what was written before a
 * failure is still returned.
 */
export async function runScript(world: ShellWorld, script: string): Promise<ScriptResult> {
  const shell = new Shell(world);
  const output: string[] = [];
  const complaints: Complaint[] = [];
  let exit = 0;

  // The first pattern that fits decides, and a statement that fits none passes without a word.
  const run = async (statement: string): Promise<void> => {
    const service = SERVICE.exec(statement);
    const [, stream = '', said = ''] = SPEAKING.exec(statement) ?? [];
    const text = said.replace(/^["'](.*)["']$/, '$1');
    const ending = /^exit\s+(-?\d+)/i.exec(statement);
    // Any parameter that begins with `s` is accepted: `Start-Sleep -Seconds 2` really waits 2000
    // ms.
    const sleep = /^start-sleep\s+(?:-s\w*\s+)?(\d+)/i.exec(statement);
    if (service) world.processes.act(service[2] ?? '', (service[1] ?? '').toLowerCase());
    else if (/^error$/i.test(stream)) complaints.push({ stream: 'Error', text });
    else if (/^warning$/i.test(stream)) complaints.push({ stream: 'warning', text });
    else if (stream) output.push(text);
    else if (/^["'].*["']$/.test(statement)) output.push(statement.slice(1, -1));
    else if (/^throw\b/i.test(statement))
      throw new NotDone(statement.slice(5).replace(/["']/g, '').trim());
    else if (sleep) await pause(Number(sleep[1]) * 1000);
    else if (/^sfc\b/i.test(statement)) output.push('No damaged system file was found.');
    else if (/^netsh winsock\b/i.test(statement)) output.push('Reset. Restart the computer.');
    else if (/^(ipconfig|hostname|whoami|tasklist|dir|echo)\b/i.test(statement)) {
      const outcome = shell.run(statement);
      if (outcome.kind === 'text') output.push(outcome.text);
    }
    if (ending) throw new Exit(Number(ending[1]));
  };

  const runAll = async (statements: string): Promise<void> => {
    // One after another, so that the output keeps its order and a sleep holds back what follows.
    for (const statement of statements.split(/[\n;]/)) await run(statement.trim());
  };

  const plain = withoutBlocks(script);
  let rest = plain;
  try {
    for (const [whole, attempt = '', rescue = ''] of plain.matchAll(TRY)) {
      // `rest` is what hasn't run yet. The statements before the block run first, then it is cut
      // off behind the block, whether the attempt succeeds or not.
      const start = rest.indexOf(whole);
      await runAll(rest.slice(0, start));
      rest = rest.slice(start + whole.length);
      try {
        await runAll(attempt);
      } catch (error) {
        // Passed on, because `exit` inside a `try` must end the script and not start the rescue.
        if (error instanceof Exit) throw error;
        // An error thrown in here is caught by the outer `catch` and ends the script.
        await runAll(rescue.replaceAll('$_', error instanceof Error ? error.message : ''));
      }
    }
    await runAll(rest);
  } catch (error) {
    if (error instanceof Exit) exit = error.code;
    else if (error instanceof NotDone) {
      // An uncaught `throw` becomes a complaint and exit code 1. Any other kind of error is passed
      // to the caller.
      complaints.push({ stream: 'Error', text: error.message });
      exit = 1;
    } else throw error;
  }
  return { exit, stdout: output.join('\n'), stderr: asRecords(complaints) };
}
