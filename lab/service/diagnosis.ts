// What the lab's assistant says. Whatever the question, it goes the same way: it collects the device's
// state, looks into a folder, proposes a repair and concludes from what came of it. Like real models it
// may ask for tools that there are not, misname its arguments, make two proposals at once and say more
// than anybody wants to read. A test that wants other words chooses the answer with `hands.next`.
import type { JsonObject } from '../../src/common/json.ts';
import type { Habits } from '../Habits.ts';

const OBSERVATION = /^OBSERVATION \((\w+)\) :\n([\s\S]*)$/;
const FOLDER = 'C:\\Users\\Robin\\Documents';
const REPAIR = 'Restart-Service Spooler -Force\nWrite-Output "The print queue runs again."';
const WHY = '⚠️ MODIFICATION: restarts the print queue. Jobs that wait there are sent again.';
const THOUGHTS =
  'A printer that is silent can be out of paper, out of reach or out of its mind, and each of these looks the same from here. ';

type Seen = { tool: string; text: string };

const call = (reasoning: string, tool: string, args: JsonObject = {}): JsonObject => ({
  reasoning,
  toolCall: { tool, args },
});

/** The turn that follows all that the app has said, oldest first. */
export function nextTurn(
  said: readonly string[],
  hostPlatform: string | null,
  habits: Habits,
): JsonObject {
  const question = said.findLastIndex((text) => !OBSERVATION.test(text));
  const seen = said.slice(question + 1).map((text): Seen => {
    const [, tool = '', seenText = ''] = OBSERVATION.exec(text) ?? [];
    return { tool, text: seenText };
  });
  const turn = turnAfter(seen, hostPlatform, habits);
  const { reasoning } = turn;
  const length = habits.choose('many words', [0, 0, 12]);
  return reasoning ? { ...turn, reasoning: THOUGHTS.repeat(length) + reasoning } : turn;
}

function turnAfter(seen: readonly Seen[], hostPlatform: string | null, habits: Habits): JsonObject {
  const last = seen.at(-1);
  if (!last && habits.choose('invented tools', [false, true])) {
    return call('I ask the printer itself.', 'ask_printer', { question: 'How are you?' });
  }
  if (!last || last.tool === 'ask_printer') {
    return call('I look at the state of the device first.', 'collect_telemetry');
  }
  const { tool, text } = last;
  if (text.startsWith('ERREUR : Script manquant')) return proposal();
  if (text.startsWith('SANS RÉPONSE')) {
    return call('Nobody knows whether it ran. I look before I repeat it.', 'collect_telemetry');
  }
  if (seen.some((one) => one.text.startsWith('SANS RÉPONSE'))) {
    return { answer: `The repair may have run, so I don't repeat it. Try to print.\n${text}` };
  }
  if (text.startsWith('ERREUR')) return { answer: `I could get no further.\n${text}` };
  if (tool === 'run_script') return { answer: conclusionFrom(text) };
  // On a phone there is nothing for it to repair.
  if (hostPlatform === 'android') return { answer: `This is how the phone stands:\n${text}` };
  if (tool === 'collect_telemetry') {
    return call('Nothing is short. I look at what waits to be printed.', 'list_directory', {
      path: FOLDER,
    });
  }
  return habits.choose('proposals', [
    proposal(),
    proposal({ command: REPAIR }),
    proposal({ script: REPAIR.split('\n') }),
    { toolCall: [proposal().toolCall, proposal({ script: 'Restart-Computer' }).toolCall] },
  ]);
}

function proposal(args: JsonObject = { script: REPAIR }): JsonObject {
  return call('The documents are in order, so the print queue is stuck.', 'run_script', {
    shell: 'powershell',
    why: WHY,
    ...args,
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
