// What the commands need before they can run: packages, a browser, the app as it is now.
// Written for any Node, since the machine's own runs it until the project's is installed.
'use strict';

const { spawn, spawnSync } = require('node:child_process');
const { createHash } = require('node:crypto');
const fs = require('node:fs');
const path = require('node:path');

const ROOT = path.resolve(__dirname, '..');
const OLDEST_NODE = 20;
const INSTALLED_MARK = path.join(ROOT, 'node_modules', '.installed');
const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const EDITIONS = ['account', 'quick-support'];

const environment = {
  ...process.env,
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
  PATH: path.join(ROOT, 'node_modules', '.bin') + path.delimiter + process.env.PATH,
};

function giveUp(sentence) {
  console.error(`\n${sentence}`);
  process.exit(1);
}

/** Runs a command to its end; its output shows only when it fails, or always when `loud`. */
function run(command, args, { loud = false, env = {} } = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: ROOT,
      env: { ...environment, ...env },
      stdio: loud ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    });
    // A build may still run when the lab beside it is closed.
    const end = () => child.kill();
    process.once('exit', end);
    child.once('close', () => process.off('exit', end));
    const output = [];
    if (!loud) {
      child.stdout.on('data', (data) => output.push(data));
      child.stderr.on('data', (data) => output.push(data));
    }
    child.on('error', (error) => resolve({ ok: false, output: error.message }));
    child.on('close', (code) =>
      resolve({ ok: code === 0, output: Buffer.concat(output).toString().trim() }),
    );
  });
}

async function installPackages() {
  if (Number(process.versions.node.split('.')[0]) < OLDEST_NODE) {
    giveUp(`Tresolva needs Node.js ${OLDEST_NODE} or newer; this is ${process.versions.node}.`);
  }
  const wanted = createHash('sha256')
    .update(fs.readFileSync(path.join(ROOT, 'package-lock.json')))
    .digest('hex');
  if (fs.existsSync(INSTALLED_MARK) && fs.readFileSync(INSTALLED_MARK, 'utf8') === wanted) return;
  console.log('Installing packages (about a minute) …');
  const { ok, output } = await run('npm', ['ci', '--no-progress']);
  if (!ok) giveUp(`${output}\n\nThe packages could not be installed; npm says why above.`);
  fs.writeFileSync(INSTALLED_MARK, wanted);
}

function onPath(names) {
  for (const name of names) {
    const found = spawnSync('which', [name], { encoding: 'utf8' });
    if (found.status === 0) return found.stdout.trim();
  }
  return null;
}

/** The browser for the journeys: TRESOLVA_BROWSER, one on PATH, or Debian's own. */
async function findBrowser() {
  const found = process.env.TRESOLVA_BROWSER || onPath(BROWSERS);
  if (found) return found;
  if (process.getuid && process.getuid() === 0 && onPath(['apt-get'])) {
    console.log('Installing Chromium …');
    const quiet = { env: { DEBIAN_FRONTEND: 'noninteractive' } };
    await run('apt-get', ['update'], quiet);
    await run('apt-get', ['install', '-y', '--no-install-recommends', 'chromium'], quiet);
  }
  const installed = onPath(BROWSERS);
  if (installed) return installed;
  return giveUp(
    'Please install Chromium or Chrome, or name one in TRESOLVA_BROWSER, and try again.',
  );
}

/** A mark that changes whenever a file that goes into the app does. */
function sourceMark() {
  const hash = createHash('sha256');
  const visit = (entry) => {
    const stat = fs.statSync(entry);
    if (!stat.isDirectory()) {
      hash.update(`${entry} ${stat.size} ${stat.mtimeMs}\n`);
      return;
    }
    for (const name of fs.readdirSync(entry).sort()) visit(path.join(entry, name));
  };
  const sources = ['src', 'assets', 'index.ts', 'app.config.ts', 'babel.config.cjs'];
  for (const source of [...sources, 'metro.config.cjs', 'package-lock.json']) {
    visit(path.join(ROOT, source));
  }
  for (const name of Object.keys(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${process.env[name]}\n`);
  }
  return hash.digest('hex');
}

function bundleFolder(edition, platform) {
  return path.join(ROOT, 'dist', edition, platform);
}

/** Builds one edition for one platform, unless that build is there and up to date. */
async function bundle(edition, platform) {
  const folder = bundleFolder(edition, platform);
  const markFile = `${folder}.mark`;
  const mark = sourceMark();
  const current = fs.existsSync(markFile) && fs.readFileSync(markFile, 'utf8') === mark;
  if (current && fs.existsSync(folder)) return { ok: true, output: '' };
  fs.rmSync(markFile, { force: true });
  // A page's source maps serve whoever debugs it, and tell the journeys what each download holds.
  const maps = platform === 'web' ? ['--source-maps'] : [];
  const result = await run('expo', ['export', '-p', platform, '--output-dir', folder, ...maps], {
    env: { EXPO_PUBLIC_EDITION: edition, CI: '1' },
  });
  if (result.ok) fs.writeFileSync(markFile, mark);
  return result;
}

module.exports = {
  ROOT,
  EDITIONS,
  environment,
  giveUp,
  run,
  installPackages,
  findBrowser,
  bundle,
};
