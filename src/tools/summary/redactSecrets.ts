// Masks passwords, keys, tokens and card numbers in what people wrote to each other. Every rule reads
// the text as it was written, so that none takes away what another knows its secret by.
const SECRET_MASK = '[secret masqué]';

const KEYWORDS = [
  'mot de passe|passphrase|password|passwd|pwd|pass|mdp|secret|jeton|token|api[ _-]?key',
  String.raw`cl[ée](?:\s+(?:d['’]api|api|ssh|priv[ée]e))?|credentials?|identifiants?|pin|otp`,
].join('|');

/** A keyword may end a name: any as in `DB_PIN`, and these also as in `PGPASSWORD` or `accessToken`. */
const NAME = String.raw`(?:\b|_)(?:${KEYWORDS})|passphrase|password|passwd|secret|token`;
const SAID = String.raw`(?:\b|_)(?:${KEYWORDS})\s*(?:est|is)(?:\s*[=:])?`;
const ASSIGNED = String.raw`(?:${NAME})["']?\s*[=:]`;

/** What follows it, up to the next blank, is a secret. */
const ANNOUNCEMENT = new RegExp(String.raw`(?:${SAID}|${ASSIGNED})\s*(?=\S)`, 'gi');

/** Secrets that are known by their own shape. */
const WHOLE_FORMS = [
  /-----BEGIN [A-Z ]*PRIVATE KEY-----[\s\S]*?(?:-----END [A-Z ]*PRIVATE KEY-----|$)/g,
  /\b(?:sk[-_][\w-]{16,}|gh[pousr]_[A-Za-z\d]{16,}|github_pat_\w{20,})\b/g,
  /\b(?:xox[abprs]-[A-Za-z\d-]{10,}|AKIA[A-Z\d]{16}|glpat-[\w-]{16,})\b/g,
  /\bBearer\s+[\w.~+/-]{8,}=*/g,
  // One that is masked already stays one mask.
  /\[secret masqué\]/g,
];

/** A first part without the others is passed over whole: a chat message can be of any length. */
const WEB_TOKEN = /\beyJ[\w-]{8,}(\.[\w-]{4,}\.[\w-]+)?/g;
const CARD_NUMBER = /\b\d(?:[ -]?\d){12,18}\b/g;

type Span = { from: number; to: number };

const spanOf = (from: number, text: string): Span => ({ from, to: from + text.length });

function luhnValid(number: string): boolean {
  const digits = [...number.replace(/\D/g, '')].reverse().map(Number);
  const counted = digits.map((digit, at) => (at % 2 === 0 ? digit : digit * 2));
  return counted.reduce((sum, value) => sum + (value > 9 ? value - 9 : value), 0) % 10 === 0;
}

function announcedIn(text: string): Span[] {
  const spans: Span[] = [];
  const value = /\S+/y;
  for (const match of text.matchAll(ANNOUNCEMENT)) {
    const from = match.index + match[0].length;
    // It lies within the value before it.
    if (from < value.lastIndex) continue;
    value.lastIndex = from;
    spans.push(spanOf(from, value.exec(text)?.[0] ?? ''));
  }
  return spans;
}

function secretsIn(text: string): Span[] {
  const found = (pattern: RegExp) => [...text.matchAll(pattern)];
  const shaped = [
    ...WHOLE_FORMS.flatMap(found),
    ...found(WEB_TOKEN).filter((match) => match[1]),
    ...found(CARD_NUMBER).filter((match) => luhnValid(match[0])),
  ];
  return [...shaped.map((match) => spanOf(match.index, match[0])), ...announcedIn(text)];
}

export function redactSecrets(text: string): string {
  let redacted = '';
  let done = 0;
  for (const { from, to } of secretsIn(text).sort((a, b) => a.from - b.from)) {
    // Secrets that overlap share a mask.
    if (from >= done) redacted += text.slice(done, from) + SECRET_MASK;
    done = Math.max(done, to);
  }
  return redacted + text.slice(done);
}
