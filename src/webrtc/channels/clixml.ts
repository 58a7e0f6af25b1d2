// PowerShell writes its errors and warnings to another program as XML records ("CLIXML"). This gives the
// text that a person would have read on the console.

const HEADER = '#< CLIXML';
/** A program that starts another one hands on its records too: several headers, then several blocks. Any
 * of them may have been cut short. */
const PARTS = /#< CLIXML\s*|<Objs[\s>][\s\S]*?(?:<\/Objs>|$)/g;
/** One text of the two; progress and other records are none. */
const TEXT = /<S S="(error|warning)">([^<]*)(?:<\/S>|$)/gi;
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" };

/** Text outside the records stays as it is. */
export function plainErrorText(stderr: string): string {
  if (!stderr.includes(HEADER)) return stderr;
  return stderr.replace(PARTS, (part) => (part.startsWith(HEADER) ? '' : textOf(part)));
}

function textOf(records: string): string {
  const texts: string[] = [];
  for (const [, stream = '', raw = ''] of records.matchAll(TEXT)) {
    const text = unescapeXml(raw);
    // An error brings its own line ends; a warning has none.
    const isWarning = stream.toLowerCase() === 'warning';
    if (isWarning && texts.at(-1)?.endsWith('\n') === false) texts.push('\n');
    texts.push(isWarning ? `WARNING: ${text}\n` : text);
  }
  return texts.join('');
}

function unescapeXml(text: string): string {
  return text
    .replace(/&(\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
    .replace(/_x([\da-f]{4})_/gi, (_code, hex: string) =>
      String.fromCharCode(Number.parseInt(hex, 16)),
    );
}
