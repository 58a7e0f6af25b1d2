// PowerShell writes its errors and warnings to another program as XML records ("CLIXML"). This gives the text that
// a person would have read on the console.

const BLOCK = /#< CLIXML\s*(<Objs[\s\S]*?(?:<\/Objs>|$))/g;
/** One text of the two; progress and other records are none. */
const TEXT = /<S S="(error|warning)">([^<]*)<\/S>/gi;
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" };

/** Text outside the records stays as it is. */
export function plainErrorText(stderr: string): string {
  return stderr.replace(BLOCK, (_block, records: string) => {
    let shown = '';
    for (const [, stream = '', text = ''] of records.matchAll(TEXT)) {
      // An error brings its own line ends; a warning has none.
      const isWarning = stream.toLowerCase() === 'warning';
      if (isWarning && shown !== '' && !shown.endsWith('\n')) shown += '\n';
      shown += isWarning ? `WARNING: ${unescapeXml(text)}\n` : unescapeXml(text);
    }
    return shown;
  });
}

function unescapeXml(text: string): string {
  return text
    .replace(/&(\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
    .replace(/_x([\da-f]{4})_/gi, (_code, hex: string) =>
      String.fromCharCode(Number.parseInt(hex, 16)),
    );
}
