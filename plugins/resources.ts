// Writes files of our own among the resources of the Android project.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import { withDangerousMod } from 'expo/config-plugins';

/** `files` holds each file's XML by its path under `res/`. */
export function withResources(config: ExpoConfig, files: [string, string][]): ExpoConfig {
  return withDangerousMod(config, [
    'android',
    async (project) => {
      for (const [name, xml] of files) {
        const path = join(project.modRequest.platformProjectRoot, 'app/src/main/res', name);
        await mkdir(dirname(path), { recursive: true });
        await writeFile(path, `<?xml version="1.0" encoding="utf-8"?>\n${xml}\n`);
      }
      return project;
    },
  ]);
}
