// Several people write the notes of a service record, and nobody keeps another copy of theirs.
import { diffArrays } from 'diff/lib/diff/array.js';

type Changes = {
  /** What now stands before each line, and after the last. */
  added: readonly string[][];
  gone: ReadonlySet<number>;
};

const linesOf = (text: string) => (text === '' ? [] : text.split('\n'));

function changesOf(before: readonly string[], after: readonly string[]): Changes {
  const added = [...before, ''].map((): string[] => []);
  const gone = new Set<number>();
  let at = 0;
  // What takes the place of lines stands where they began.
  let place = 0;
  for (const part of diffArrays([...before], [...after])) {
    if (part.added) {
      added[place]?.push(...part.value);
      continue;
    }
    for (const end = at + part.count; at < end; at += 1) if (part.removed) gone.add(at);
    if (!part.removed) place = at;
  }
  return { added, gone };
}

/** How many words somebody had to change. */
function effort(before: string, after: string): number {
  const parts = diffArrays(before.split(/\s+/), after.split(/\s+/));
  return parts.reduce((sum, { added, removed, count }) => sum + (added || removed ? count : 0), 0);
}

/** The lines of one text that another lacks. */
function beyond(lines: readonly string[], others: readonly string[]): string[] {
  const left = [...others];
  return lines.filter((line) => {
    const at = left.indexOf(line);
    if (at >= 0) left.splice(at, 1);
    return at < 0;
  });
}

/** What either took out is gone, and what either added stands where they put it; what both added there stands
 * there once. Theirs began with one of `befores`, oldest first: with the one that is the least way from it. */
export function bothNotes(befores: readonly string[], mine: string, theirs: string): string {
  const way = Math.min(...befores.map((text) => effort(text, theirs)));
  const before = linesOf(befores.findLast((text) => effort(text, theirs) === way) ?? '');
  const [own, their] = [changesOf(before, linesOf(mine)), changesOf(before, linesOf(theirs))];
  // A save that never arrived looks like a colleague who took its lines out.
  const unsure = changesOf(before, linesOf(befores[0] ?? '')).gone;
  const isTakenOut = (line: string, at: number) =>
    their.gone.has(at) &&
    (!unsure.has(at) || their.added.flat().some((other) => other.includes(line)));
  return [...before, null]
    .flatMap((line, at) => {
      const news = their.added[at] ?? [];
      const isGone = line === null || own.gone.has(at) || isTakenOut(line, at);
      return [...news, ...beyond(own.added[at] ?? [], news), ...(isGone ? [] : [line])];
    })
    .join('\n');
}
