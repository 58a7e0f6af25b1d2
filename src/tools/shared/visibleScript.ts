// A script as it is shown to whoever must allow it. Nothing in it can hide the rest: not a right-to-left
// mark that turns the words round, nor an empty page. What runs is the script itself.

/** What draws nothing, or moves what stands beside it. A tab and a line's end are as they look. */
const UNSEEN =
  /(?![\t\n])([\p{Cc}\p{Cf}\p{Co}\p{Cs}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}\u2800\u{1D159}])\1*/gu;
/** Marks that pile up on a letter, and so over the lines around it. No language needs so many. */
const PILED = /(?<=[\p{Mn}\p{Me}]{3})([\p{Mn}\p{Me}])\1*/gu;
/** A wide gap, which would fill lines of its own. */
const GAP = /[^\S\n]{33,}/g;
const RTL =
  '\\u0590-\\u08FF\\uFB1D-\\uFDFF\\uFE70-\\uFEFC\\u{10800}-\\u{10FFF}\\u{1E800}-\\u{1EFFF}';
/** The end of right-to-left words. Whatever sign or figure comes next would change places with them:
 * `"א" "ב"` would show as `"ב" "א"`. */
const RTL_END = new RegExp(`[${RTL}](?=\\s*[^\\s${RTL}])`, 'gu');
const LEFT_TO_RIGHT_MARK = '\u200E';

/** More of the same in a row than these show as their number. */
const REPEATED = 3;

export function visibleScript(script: string): string {
  const lines: string[] = [];
  let empty = 0;
  const endEmptyLines = () => {
    if (empty > REPEATED) lines.splice(-empty, empty, counted('↵', empty));
    empty = 0;
  };
  // PowerShell ends a line, and with it a comment, at a lone carriage return too.
  for (const line of script.split(/\r\n?|\n/)) {
    if (line.trim() !== '') endEmptyLines();
    else empty += 1;
    lines.push(visibleLine(line));
  }
  endEmptyLines();
  return lines.join('\n');
}

function visibleLine(line: string): string {
  return line
    .replace(UNSEEN, asMark)
    .replace(PILED, asMark)
    .replace(GAP, (gap) => counted('␣', gap.length))
    .replace(RTL_END, `$&${LEFT_TO_RIGHT_MARK}`);
}

function asMark(run: string, unseen: string): string {
  const code = (unseen.codePointAt(0) ?? 0).toString(16).toUpperCase().padStart(4, '0');
  const count = run.length / unseen.length;
  return count > REPEATED ? counted(`U+${code}`, count) : `‹U+${code}›`.repeat(count);
}

function counted(what: string, count: number): string {
  return `‹${what} × ${count}›`;
}
