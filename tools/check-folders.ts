// Checks that every folder of src/ imports only from folders above it in docs/architecture.md, that the
// viewer's half of the app and the host's import nothing of each other, and that the features inside each
// half import each other one way only.
import { globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';

const table = readFileSync('docs/architecture.md', 'utf8');
const order = [...table.matchAll(/^\| `src\/([\w/]+)\/`/gm)].map((row) => row[1] ?? '');
const folderOf = (file: string) =>
  order.filter((folder) => file.startsWith(`${folder}/`)).sort((a, b) => b.length - a.length)[0];
const topOf = (file: string) => file.split('/')[0];
/** "session/chat", or "session" for what lies beside its folders. */
const featureOf = (file: string) => posix.dirname(file).split('/').slice(0, 2).join('/');

const HALVES = ['session', 'host'];

const faults: string[] = [];
const featureNeeds = new Map<string, Set<string>>();
for (const file of globSync('**/*.{ts,tsx}', { cwd: 'src' })) {
  const folder = folderOf(file);
  if (!folder) {
    faults.push(`src/${file}: its folder is not in docs/architecture.md`);
    continue;
  }
  const imports = readFileSync(`src/${file}`, 'utf8').matchAll(
    /(?:from|import|mock)\(?\s*'((?:#|\.\.?)\/[^']+)'/g,
  );
  for (const [, path = ''] of imports) {
    const isAliased = path.startsWith('#/');
    const target = isAliased ? path.slice(2) : posix.join(posix.dirname(file), path);
    const targetFolder = folderOf(target);
    if (target.startsWith('../tests/')) {
      if (!file.includes('.test.')) faults.push(`src/${file} imports ${path} of the tests`);
    } else if (target.startsWith('../')) {
      if (target.startsWith('../lab/')) faults.push(`src/${file} imports ${path} of the lab`);
    } else if (HALVES.every((half) => [topOf(file), topOf(target)].includes(half))) {
      faults.push(`src/${file} imports ${path}: viewer and host know nothing of each other`);
    } else if (!targetFolder || order.indexOf(targetFolder) > order.indexOf(folder)) {
      faults.push(`src/${file} imports ${path}, which lies below it`);
    } else if (isAliased === (topOf(target) === topOf(file))) {
      faults.push(`src/${file} imports ${path}: "#/" between folders, relatively inside one`);
    } else if (targetFolder === folder && HALVES.includes(folder)) {
      const [from, to] = [featureOf(file), featureOf(target)];
      // A test may play its subject through what is built on it.
      if (from !== to && !file.includes('.test.'))
        featureNeeds.set(from, (featureNeeds.get(from) ?? new Set<string>()).add(to));
    }
  }
}

const cleared = new Set<string>();
function findCircles(feature: string, way: string[]): void {
  if (way.includes(feature)) {
    faults.push(
      `a circle of imports: ${[...way.slice(way.indexOf(feature)), feature].join(' → ')}`,
    );
  } else if (!cleared.has(feature)) {
    for (const next of featureNeeds.get(feature) ?? []) findCircles(next, [...way, feature]);
    cleared.add(feature);
  }
}
for (const feature of featureNeeds.keys()) findCircles(feature, []);

for (const fault of faults) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);
