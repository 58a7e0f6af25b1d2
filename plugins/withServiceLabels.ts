// Turns the table of service labels into Android's string resources, one folder a language.
import type { ExpoConfig } from 'expo/config';
import table from '../src/host/serviceLabelTable.json' with { type: 'json' };
import { withResources } from './resources.ts';

// Android looks Hebrew and Indonesian up by their old codes, and scripts only in the "b+" form.
const FOLDERS: Record<string, string> = {
  en: 'values',
  he: 'values-iw',
  id: 'values-in',
  fil: 'values-b+fil',
  'sr-Latn': 'values-b+sr+Latn',
  'zh-TW': 'values-b+zh+Hant',
};

function asResource(text: string): string {
  return text
    .replace(/[\\'"]|^[@?]/g, '\\$&')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;');
}

/** The XML of each language, by its folder. */
export function labelResources(appName: string): Map<string, string> {
  return new Map(
    Object.entries(table).map(([language, labels]) => {
      const strings = Object.entries(labels).map(([name, label]) => {
        const text = asResource(label.replaceAll('{app}', appName));
        return `  <string name="${name}">${text}</string>`;
      });
      const folder = FOLDERS[language] ?? `values-${language}`;
      return [folder, ['<resources>', ...strings, '</resources>'].join('\n')];
    }),
  );
}

export function withServiceLabels(config: ExpoConfig): ExpoConfig {
  return withResources(
    config,
    [...labelResources(config.name)].map(([folder, xml]) => [`${folder}/service_labels.xml`, xml]),
  );
}
