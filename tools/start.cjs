// `npm start`: installs what is missing, builds the browser app and opens the lab around it.
// `npm start -- quick-support` takes the other edition; PORT chooses another port.
'use strict';

const { spawn } = require('node:child_process');
const path = require('node:path');
const {
  ROOT,
  EDITIONS,
  environment,
  giveUp,
  installPackages,
  bundle,
  bundleFolder,
} = require('./prepare.cjs');

async function start() {
  const edition = process.argv[2] || 'account';
  if (!EDITIONS.includes(edition)) giveUp(`There are two editions: ${EDITIONS.join(' and ')}.`);
  await installPackages();
  console.log('Building the app …');
  const built = await bundle(edition, 'web');
  if (!built.ok) giveUp(`${built.output}\n\nThe app could not be built; the reason is above.`);

  const lab = spawn(
    path.join(ROOT, 'node_modules', '.bin', 'node'),
    [path.join(ROOT, 'lab', 'main.ts'), bundleFolder(edition, 'web')],
    { cwd: ROOT, env: environment, stdio: 'inherit' },
  );
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => lab.kill(signal));
  lab.on('close', (code) => process.exit(code === null ? 0 : code));
}

start();
