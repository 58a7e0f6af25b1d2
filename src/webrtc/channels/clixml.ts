// PowerShell writes its errors to another program as XML records ("CLIXML"). This gives the text that
// a person would have read on the console.

const BLOCK = /#< CLIXML\s*(<Objs[\s\S]*?(?:<\/Objs>|$))/g;
/** One text of the error stream; progress and other records are none. */
const ERROR_TEXT = /<S S="Error">([\s\S]*?)<\/S>/g;
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" };

/** Text outside the records stays as it is. */
export function plainErrorText(stderr: string): string {
  return stderr.replace(BLOCK, (_block, records: string) =>
    [...records.matchAll(ERROR_TEXT)].map(([, text = '']) => unescapeXml(text)).join(''),
  );
}

function unescapeXml(text: string): string {
  return text
    .replace(/&(\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
    .replace(/_x([\da-f]{4})_/gi, (_code, hex: string) =>
      String.fromCharCode(Number.parseInt(hex, 16)),
    );
}
