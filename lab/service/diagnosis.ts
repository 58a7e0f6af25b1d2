// What the lab's assistant says. Whatever the question, it goes the same way: it collects the device's
// state, looks into a folder, proposes a repair and concludes from what came of it. A test that wants
// other words chooses the answer with `hands.next`.
import type { JsonObject } from '../../src/common/json.ts';

const OBSERVATION = /^OBSERVATION \((\w+)\) :\n([\s\S]*)$/;
const FOLDER = 'C:\\Users\\Robin\\Documents';
const REPAIR = 'Restart-Service Spooler -Force\nWrite-Output "The print queue runs again."';

const call = (reasoning: string, tool: string, args: JsonObject = {}) => ({
  reasoning,
  toolCall: { tool, args },
});

/** The turn that follows the last thing that the app said. */
export function nextTurn(said: string, hostPlatform: string | null): JsonObject {
  const [, tool, seen = ''] = OBSERVATION.exec(said) ?? [];
  if (!tool) return call('I look at the state of the device first.', 'collect_telemetry');
  if (seen.startsWith('ERREUR')) return { answer: `I could get no further.\n${seen}` };
  if (tool === 'run_script') return { answer: conclusionFrom(seen) };
  // On a phone there is nothing for it to repair.
  if (hostPlatform === 'android') return { answer: `This is how the phone stands:\n${seen}` };
  if (tool === 'collect_telemetry') {
    return call('Nothing is short. I look at what waits to be printed.', 'list_directory', {
      path: FOLDER,
    });
  }
  return call('The documents are in order, so the print queue is stuck.', 'run_script', {
    shell: 'powershell',
    script: REPAIR,
    why: '⚠️ MODIFICATION: restarts the print queue. Jobs that wait there are sent again.',
  });
}

function conclusionFrom(seen: string): string {
  if (seen.includes('REFUSÉ')) {
    return 'Nothing was changed. Restart the print queue by hand when it suits you.';
  }
  return seen.startsWith('exit=0\n')
    ? 'The print queue was stuck and has been restarted. Try to print again.'
    : `The repair did not work.\n${seen}`;
}

const HEADINGS: Record<string, string> = {
  SESSION: 'The session',
  'CHAT EN SESSION': 'What was said',
  'DIAGNOSTIC IA (COPILOTE)': 'What the assistant found',
  'ACTIONS PROCESSUS / SERVICES': 'Processes and services',
  'SCRIPTS BIBLIOTHÈQUE EXÉCUTÉS': 'Scripts',
  'FICHIERS TRANSFÉRÉS': 'Files',
};

/** The facts as they came, under plain headings and without the line that says how to write. */
export function summaryOf(digest: string): string {
  const facts = digest.slice(digest.indexOf('\n') + 1).trim();
  return facts.replace(/^## (.*)$/gm, (_line, heading: string) => HEADINGS[heading] ?? heading);
}
