// The technician's own scripts, in one file on this device. Reads and changes take turns, and a change
// is made to what the file holds at that moment.
import { asList, asObject, parseJson } from '#/common/json';
import { TaskChain } from '#/common/TaskChain';
import {
  deleteIfExists,
  documentDirectory,
  fileExists,
  moveFile,
  readText,
  writeText,
} from '#/files/phone/storage';

/** Whatever else an entry holds stays with it. */
export type ScriptSnippet = {
  id: string;
  name: string;
  description: string;
  script: string;
  createdAt?: unknown;
};

const turns = new TaskChain();

const fileNamed = (ending: string) => `${documentDirectory()}.zqr_script_snippets${ending}`;

export function generateSnippetId(): string {
  return `snip-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;
}

function isSnippet(value: unknown): value is ScriptSnippet {
  const { id, name, description, script } = asObject(value) ?? {};
  return [id, name, description, script].every((field) => typeof field === 'string');
}

/** `damaged` is the text of a file that holds anything but snippets. */
async function read(): Promise<{ snippets: ScriptSnippet[]; damaged?: string }> {
  if (!(await fileExists(fileNamed('.json')))) {
    if (!(await fileExists(fileNamed('.new')))) return { snippets: [] };
    // The app was ended in the middle of a save.
    await moveFile(fileNamed('.new'), fileNamed('.json'));
  }
  const text = await readText(fileNamed('.json'));
  const entries = asList(parseJson(text));
  const snippets = entries?.filter(isSnippet) ?? [];
  return snippets.length === entries?.length ? { snippets } : { snippets, damaged: text };
}

export function loadSnippets(): Promise<ScriptSnippet[]> {
  return turns.run(read).then(
    ({ snippets }) => snippets,
    () => [],
  );
}

/** Gives the list that is stored now. When it fails, no snippet is lost. */
export function saveSnippets(
  change: (stored: ScriptSnippet[]) => ScriptSnippet[],
): Promise<ScriptSnippet[]> {
  return turns.run(async () => {
    const { snippets, damaged } = await read();
    if (damaged) await writeText(fileNamed(`.damaged-${Date.now()}.json`), damaged);
    const changed = change(snippets);
    // A write that breaks off must not take the other snippets with it.
    await writeText(fileNamed('.new'), JSON.stringify(changed));
    await deleteIfExists(fileNamed('.json'));
    await moveFile(fileNamed('.new'), fileNamed('.json'));
    return changed;
  });
}
