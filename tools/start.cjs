// `npm start`: installs what is missing, builds the browser app and opens the lab around it.
// The quick-support edition is built while the lab already runs. PORT chooses another port.
'use strict';

const { spawn } = require('node:child_process');
const path = require('node:path');
const { ROOT, environment, giveUp, installPackages, bundle } = require('./prepare.cjs');

async function start() {
  await installPackages();
  console.log('Building the app …');
  const built = await bundle('account', 'web');
  if (!built.ok) giveUp(`${built.output}\n\nThe app could not be built; the reason is above.`);

  const lab = spawn(
    path.join(ROOT, 'node_modules', '.bin', 'node'),
    [path.join(ROOT, 'lab', 'main.ts')],
    { cwd: ROOT, env: environment, stdio: 'inherit' },
  );
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => lab.kill(signal));
  lab.on('close', (code) => process.exit(code === null ? 0 : code));

  const other = await bundle('quick-support', 'web');
  if (!other.ok) console.error(`${other.output}\n\nThe quick-support edition could not be built.`);
}

start();
