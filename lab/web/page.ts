// The common dress of the lab's own web pages.
const STYLE = `
  :root { color-scheme: light dark; --ground: #f3f5f9; --card: #fff; --line: #dde3ec; --text: #16202f;
    --quiet: #5a677a; --accent: #1d5fd1; --on-accent: #fff }
  @media (prefers-color-scheme: dark) { :root { --ground: #0d131c; --card: #172130; --line: #29364a;
    --text: #e8edf5; --quiet: #9aa8bd; --accent: #7db0ff; --on-accent: #0d131c } }
  * { box-sizing: border-box }
  body { margin: 0; background: var(--ground); color: var(--text); font: 16px/1.5 system-ui, sans-serif }
  main { max-width: 640px; margin: 0 auto; padding: 8px 16px 48px }
  h1 { max-width: 640px; margin: 0 auto; padding: 28px 16px 4px; font-size: 28px }
  h2 { margin: 0; font-size: 18px }
  p { margin: 4px 0 0; overflow-wrap: anywhere }
  article, section, form { margin-top: 12px; padding: 16px; background: var(--card);
    border: 1px solid var(--line); border-radius: 14px }
  header { display: flex; justify-content: space-between; gap: 12px; color: var(--quiet); font-size: 14px }
  header span { overflow-wrap: anywhere }
  .code { display: flex; flex-wrap: wrap; align-items: baseline; column-gap: 12px; color: var(--quiet) }
  .code b { color: var(--text); font: 600 22px ui-monospace, monospace;
    letter-spacing: 2px }
  .button, button { display: inline-block; min-height: 44px; margin-top: 12px; padding: 10px 20px;
    border: 0; border-radius: 10px; background: var(--accent); color: var(--on-accent);
    font: 600 16px/24px system-ui, sans-serif; text-decoration: none; cursor: pointer }
  label { display: block; color: var(--quiet); font-size: 14px }
  input { width: 100%; min-height: 44px; margin-top: 4px; padding: 8px 12px; border: 1px solid var(--line);
    border-radius: 10px; background: var(--ground); color: var(--text); font: inherit }
`;

/**
 * Makes text fit for element content and for quoted attribute values; the mail page uses it for
 * both. Apply it once per value: a second pass would turn the ampersand of each reference into
 * another reference, and readers would see the code instead of the character.
 */
export function plain(text: string): string {
  // One pass covers all five characters, so the ampersands it writes are not replaced again: "a<b"
  // becomes "a&#60;b".
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

/**
 * Title and content go in as they are, so callers pass foreign text through `plain` first. `more`
 * lands outside main, so the mail page's script survives when it replaces what main holds.
 */
export function page(title: string, content: string, more = ''): string {
  // The doctype has to come first, or browsers fall back to quirks mode. The parser supplies head
  // and body itself; the h1 opens the body.
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title} – Tresolva lab</title>
<style>${STYLE}</style>
<h1>${title}</h1>
<main>${content}</main>
${more}
</html>`;
}
