// A script as it is shown to whoever must allow it. Nothing in it can hide the rest: not a right-to-left
// mark that turns the words round, nor an empty page. What runs is the script itself.

/** What draws nothing, or moves what stands beside it. A tab and a line's end are as they look. */
const UNSEEN =
  /(?![\t\n])[\p{Cc}\p{Cf}\p{Co}\p{Cs}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}\u2800]/gu;
/** More empty lines than these in a row show as their number. */
const EMPTY_LINES = 3;

export function visibleScript(script: string): string {
  const lines: string[] = [];
  let empty = 0;
  const endEmptyLines = () => {
    if (empty > EMPTY_LINES) lines.splice(-empty, empty, `‹↵ × ${empty}›`);
    empty = 0;
  };
  // PowerShell ends a line, and with it a comment, at a lone carriage return too.
  for (const line of script.split(/\r\n?|\n/)) {
    if (line.trim() !== '') endEmptyLines();
    else empty += 1;
    lines.push(line.replace(UNSEEN, asMark));
  }
  endEmptyLines();
  return lines.join('\n');
}

function asMark(unseen: string): string {
  const code = (unseen.codePointAt(0) ?? 0).toString(16).toUpperCase();
  return `‹U+${code.padStart(4, '0')}›`;
}
