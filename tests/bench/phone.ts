// How a phone bears a busy line: phoneThread.phone.ts, bundled as the app is for Android, in Android's own
// JavaScript engine.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Figure } from './Figure.ts';

const { run } = createRequire(import.meta.url)('../../tools/prepare.cjs');

export async function measurePhone(): Promise<Figure[]> {
  const engine = process.env.TRESOLVA_ENGINE;
  // Without an engine there are no figures, which is not an error.
  if (!engine) {
    console.log('  TRESOLVA_ENGINE names no engine: see docs/android.md.');
    return [];
  }
  const folder = mkdtempSync(join(tmpdir(), 'tresolva-'));
  const [bundle, script] = [join(folder, 'bundle.js'), join(folder, 'phone.js')];
  try {
    const entry = ['--entry-file', 'tests/bench/phoneThread.phone.ts', '--bundle-output', bundle];
    const built = await run(
      'expo',
      ['export:embed', '--platform', 'android', '--dev', 'false', ...entry],
      { env: { EXPO_PUBLIC_EDITION: 'account' } },
    );
    if (!built.ok) throw new Error(built.output);
    const parts = ['tests/bench/enginePhone.js', bundle].map((file) => readFileSync(file, 'utf8'));
    writeFileSync(script, parts.join('\n'));
    const { stdout, stderr } = spawnSync(engine, ['-w', script], { encoding: 'utf8' });
    // The model prints its figures as one line of JSON, an array. An error that it prints doesn't
    // start with a bracket, so it ends up in the message below. `stdout` is missing if the engine
    // could not be started.
    const figures = stdout?.split('\n').find((line) => line.startsWith('['));
    if (!figures) throw new Error(`The engine gave no figures.\n${stdout}\n${stderr}`);
    return JSON.parse(figures);
  } finally {
    // Runs after a failure too, so no bundle stays behind.
    rmSync(folder, { recursive: true });
  }
}
