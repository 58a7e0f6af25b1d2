import { redactSecrets } from './redactSecrets';

const FILLING = 'a1B2'.repeat(5);
const marker = (word: string) => `-----${word} RSA PRIVATE KEY-----`;
const KEY = `${marker('BEGIN')}\n${FILLING}\n${FILLING}`;

test.each([
  ['mot de passe : abc puis', 'mot de passe : # puis'],
  ['le MDP est : abc', 'le MDP est : #'],
  ['Password is abc, pin=1234', 'Password is # pin=#'],
  ["clé d'api: abc API_KEY = abc", "clé d'api: # API_KEY = #"],
  ['set DB_PASSWORD=abc GIT_TOKEN: abc', 'set DB_PASSWORD=# GIT_TOKEN: #'],
  ['PGPASSWORD=abc psql, accessToken: abc', 'PGPASSWORD=# psql, accessToken: #'],
  [`{"password": "abc", 'pin':1234 }`, `{"password": # 'pin':# }`],
  ['secret: password: abc', 'secret: # #'],
  [`token: Bearer ${FILLING}== ok`, 'token: # ok'],
  ['Bearer password: abc', '#: #'],
  [`clé privée : ${KEY}\n${marker('END')} voilà`, 'clé privée : # voilà'],
  [`see ${KEY}`, 'see #'],
  [`eyJ${FILLING}.abcd.e-f.`, '#.'],
  ['pin: 4111 1111 1111 1111 merci', 'pin: # merci'],
  ['4111-1111-1111-1111', '#'],
  ...['sk-', 'ghp_', 'github_pat_', 'xoxb-', 'glpat-'].map((start) => [
    `(${start}${FILLING})`,
    '(#)',
  ]),
  [`AKIA${'A1'.repeat(8)}`, '#'],
])('masks %j, and no more the second time', (text, masked) => {
  const expected = masked.replaceAll('#', '[secret masqué]');
  expect(redactSecrets(text)).toBe(expected);
  expect(redactSecrets(expected)).toBe(expected);
});

test.each([
  '4111 1111 1111 1112',
  '411111111117',
  '41111111111111110000',
  'compass: north',
  'the "password" is too short',
  'PGPASSWORD is unset',
  'sk-short',
  'Bearer short',
])('leaves %j', (text) => {
  expect(redactSecrets(text)).toBe(text);
});

test('a message of a megabyte that is made to be slow is not', () => {
  const tokenLike = 'eyJ-'.repeat(250_000);
  expect(redactSecrets('pin='.repeat(250_000))).toBe('pin=[secret masqué]');
  expect(redactSecrets(tokenLike) === tokenLike).toBe(true);
});
