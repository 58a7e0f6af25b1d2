import { stringResources } from '../../../plugins/withServiceLabels';
import { androidLabel, androidLabelLang } from './androidServiceLabels';
import table from './serviceLabelTable.json';
import noticeTable from './sharingNoticeTable.json';

const locale = (language: string, script: string | null = null, region: string | null = null) => ({
  language,
  script,
  region,
});

test.each([
  [locale('zh', 'Hant', 'HK'), 'zh-TW'],
  [locale('zh', 'Hans', 'TW'), 'zh'],
  [locale('zh', null, 'MO'), 'zh-TW'],
  [locale('zh'), 'zh'],
  [locale('sr', 'Latn'), 'sr-Latn'],
  [locale('sr'), 'sr'],
  [locale('iw'), 'he'],
  [locale('no'), 'nb'],
  [locale('tl'), 'fil'],
  [locale('is'), 'en'],
  [null, 'en'],
])('a system set to %j is quoted in %s', (system, language) => {
  expect(androidLabelLang(system)).toBe(language);
});

test('every label names the app once, and the notice speaks all their languages', () => {
  expect(Object.keys(table)).toHaveLength(51);
  const labels = Object.values(table).flatMap((entry) => Object.values(entry));
  expect(labels.filter((label) => label.split('{app}').length !== 2)).toEqual([]);
  expect(Object.keys(noticeTable)).toEqual(Object.keys(table));
});

test("the system's settings get the names that the screens quote, in a form that Android builds", () => {
  const resources = stringResources(table, 'Tresolva');
  const keyboard = (system: ReturnType<typeof locale>) =>
    `name="remote_control_ime_label">${androidLabel('remote_control_ime_label', system)}<`;
  expect(resources.size).toBe(51);
  expect(resources.get('values')).toContain('>Tresolva Keyboard<');
  expect(resources.get('values-de')).toContain('>Tresolva-Tastatur<');
  expect(resources.get('values-iw')).toContain(keyboard(locale('he')));
  expect(resources.get('values-in')).toContain(keyboard(locale('id')));
  expect(resources.get('values-b+sr+Latn')).toContain(keyboard(locale('sr', 'Latn')));
  expect(resources.get('values-b+zh+Hant')).toContain(keyboard(locale('zh', null, 'HK')));
  expect(resources.get('values-ca')).toContain("camp d\\'entrada");
  expect(stringResources(table, '@A & "B"').get('values')).toContain(
    '>\\@A &amp; \\"B\\" Keyboard<',
  );
});
