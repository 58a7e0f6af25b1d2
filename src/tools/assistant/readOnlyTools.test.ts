import { asObject, type JsonObject } from '#/common/json';
import { holdClock } from '../../../tests/unit/holdClock';
import { startClient } from '../../../tests/unit/startClient';
import { makeReadOnlyToolRunner } from './readOnlyTools';

holdClock();

const DAY = Date.UTC(2024, 1, 3, 23) / 1000;
const ITEMS = [
  {
    name: 'Logs',
    path: 'C:\\Logs',
    is_directory: true,
    modified: DAY,
    is_hidden: true,
    is_readonly: true,
  },
  { name: 'a.txt', path: '\\\\?\\C:\\a.txt', size: 5, modified: DAY * 1000 },
  { name: 'b.txt', path: 'C:\\b.txt', size: 0, modified: 0 },
];

/** Runs a tool on a host that answers the listing after so many that it lets pass. */
async function look(tool: string, args: JsonObject, items: object[] = ITEMS, unanswered = 0) {
  const line = await startClient();
  await line.reach();
  const files = line.peer().channel('file');
  const seen = makeReadOnlyToolRunner(line.client)({ tool, args }).catch(
    (error: Error) => `! ${error.message}`,
  );
  await jest.advanceTimersByTimeAsync(unanswered * 21_200);
  const { id, path } = asObject(files.sent.at(-1)) ?? {};
  const listing = { path, items, total_folders: 1, total_files: 2 };
  files.emit('message', JSON.stringify({ t: 'lsok', id, listing }));
  return { text: await seen, listed: files.sent.map((asked) => asObject(asked)?.path) };
}

test('a folder is told entry by entry, up to 200 of them', async () => {
  const head = 'Dossier C:\\ — 1 dossier(s), 2 fichier(s)\n';
  const list = async (items: object[]) =>
    (await look('list_directory', { path: ' C:\\ ' }, items)).text;
  expect(await list(ITEMS)).toBe(
    `${head}DIR  Logs  2024-02-03\nFILE a.txt 5 o  2024-02-03\nFILE b.txt 0 o`,
  );
  expect(await list([])).toBe(head);
  expect(await list(Array(250).fill(ITEMS[2]))).toBe(
    `${head}${'FILE b.txt 0 o\n'.repeat(200)}… (50 entrée(s) supplémentaire(s) tronquée(s))`,
  );
});

test.each([
  [
    'c:\\LOGS\\',
    'c:\\',
    'Logs — dossier\nchemin : C:\\Logs\nmodifié : 2024-02-03\nattributs : caché, lecture seule',
  ],
  ['/B.txt', '/', 'b.txt — fichier\nchemin : C:\\b.txt\ntaille : 0 octets'],
  ['C:\\x\\y', 'C:\\x', 'Fichier introuvable : C:\\x\\y'],
  ['bare', 'bare', 'Fichier introuvable : bare'],
])('%s is looked for in %s', async (path, folder, text) => {
  expect(await look('get_file_info', { path })).toEqual({ text, listed: [folder] });
});

test.each([
  ['list_directory', { path: 7 }, 0, '! Chemin absolu manquant.', 0],
  ...[
    '\\\\stranger\\share',
    '//stranger/share',
    '\\\\?\\UNC\\stranger\\x',
    '\\??\\UNC\\stranger\\x',
    '\\\\.\\C:\\..\\UNC\\stranger\\x',
    '//?/C:/a/../../UNC/stranger/x',
  ].map((path): [string, JsonObject, number, string, number] => {
    const refusal = "! Chemin réseau refusé : seuls les disques de l'appareil sont observés.";
    return ['get_file_info', { path }, 0, refusal, 0];
  }),
  ['get_file_info', { path: '\\\\?\\C:\\x' }, 0, 'Fichier introuvable : \\\\?\\C:\\x', 1],
  ['format_disk', {}, 0, '! Outil non pris en charge côté client : format_disk', 0],
  ['get_file_info', { path: '/x' }, 1, 'Fichier introuvable : /x', 2],
  ['get_file_info', { path: '/x' }, 2, '! Listing distant : délai dépassé', 2],
])('%s %j with %d time-outs gives %j', async (tool, args, unanswered, expected, tries) => {
  const { text, listed } = await look(tool, args, [], unanswered);
  expect([text, listed.length]).toEqual([expected, tries]);
});
