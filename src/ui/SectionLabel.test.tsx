import { act, render, screen } from '@testing-library/react-native';
import { setAppLanguage } from '#/i18n/i18n';
import { InApp } from './InApp';
import { SectionLabel } from './SectionLabel';

test("capitals are those of the app's language, whatever the phone's", async () => {
  await render(
    <InApp>
      <SectionLabel>Dil</SectionLabel>
    </InApp>,
  );
  expect(screen.getByRole('heading')).toHaveTextContent('DIL');
  await act(() => setAppLanguage('tr'));
  expect(screen.getByRole('heading')).toHaveTextContent('DİL');
});
