// A shared folder of thousands of photos, counted over the stand-ins for the phone's native halves.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Figure } from './Figure.ts';

export async function measurePhotoFolder(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'tresolva-'));
  const figures = join(folder, 'figures.json');
  try {
    const { status, stderr } = spawnSync(
      'jest',
      ['--roots', 'tests/bench', '--testMatch', '**/photoFolder.phone.ts'],
      { env: { ...process.env, FIGURES: figures }, encoding: 'utf8' },
    );
    if (status !== 0) throw new Error(stderr);
    return JSON.parse(readFileSync(figures, 'utf8'));
  } finally {
    rmSync(folder, { recursive: true });
  }
}
