// Checks that every folder of src/ imports only from folders above it in docs/architecture.md.
import { globSync, readFileSync } from 'node:fs';

const table = readFileSync('docs/architecture.md', 'utf8');
const order = [...table.matchAll(/^\| `src\/([\w/]+)\/`/gm)].map((row) => row[1] ?? '');
const folderOf = (file: string) =>
  order.filter((folder) => file.startsWith(`${folder}/`)).sort((a, b) => b.length - a.length)[0];

const faults: string[] = [];
for (const file of globSync('**/*.{ts,tsx}', { cwd: 'src' })) {
  const folder = folderOf(file);
  if (!folder) {
    faults.push(`src/${file}: its folder is not in docs/architecture.md`);
    continue;
  }
  const imports = readFileSync(`src/${file}`, 'utf8').matchAll(
    /(?:from|import|mock)\(?\s*'([^']+)'/g,
  );
  for (const [, path = ''] of imports) {
    const target: string | undefined = path.startsWith('#/') ? folderOf(path.slice(2)) : folder;
    if (target === undefined || order.indexOf(target) > order.indexOf(folder)) {
      faults.push(`src/${file} imports ${path}, which lies below it`);
    } else if (target === folder && path.startsWith('#/')) {
      faults.push(`src/${file} imports ${path} of its own folder: write it relatively`);
    }
  }
}
for (const fault of faults) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);
