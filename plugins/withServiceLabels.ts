// Turns what Android itself shows of the app's services into its string resources, one folder a
// language: their labels, and the notice that stays while the screen is filmed.
import type { ExpoConfig } from 'expo/config';
import labelTable from '../src/host/accessibility/serviceLabelTable.json' with { type: 'json' };
import noticeTable from '../src/host/accessibility/sharingNoticeTable.json' with { type: 'json' };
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
export function stringResources(
  table: Record<string, Record<string, string>>,
  appName: string,
): Map<string, string> {
  return new Map(
    Object.entries(table).map(([language, texts]) => {
      const strings = Object.entries(texts).map(([name, text]) => {
        const named = asResource(text.replaceAll('{app}', appName));
        return `  <string name="${name}">${named}</string>`;
      });
      const folder = FOLDERS[language] ?? `values-${language}`;
      return [folder, ['<resources>', ...strings, '</resources>'].join('\n')];
    }),
  );
}

/** The notice's texts have the names that react-native-webrtc gives them, which brings English alone. */
const TABLES = { service_labels: labelTable, sharing_notice: noticeTable };

export function withServiceLabels(config: ExpoConfig): ExpoConfig {
  const files = Object.entries(TABLES).flatMap(([file, table]) =>
    [...stringResources(table, config.name)].map(([folder, xml]): [string, string] => [
      `${folder}/${file}.xml`,
      xml,
    ]),
  );
  return withResources(config, files);
}
