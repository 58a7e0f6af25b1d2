import { deviceLocales } from './locales';

jest.mock('expo-localization', () => ({
  getLocales: () => [
    { languageTag: 'he-IL', languageCode: 'iw' },
    { languageTag: 'id', languageCode: 'in' },
  ],
}));

test('an older Android speaks Hebrew and Indonesian under their present codes', () => {
  expect(deviceLocales().map(({ language }) => language)).toEqual(['he', 'id']);
});
