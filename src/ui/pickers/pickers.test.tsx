/*
 * Tests the search by itself, then both picker sheets as a user meets them, rendered inside
 * `InApp`. The option sheet is checked for the order of its callbacks, for forgetting its search,
 * and for how many rows it draws. The language sheet is checked together with the settings, which
 * a small component prints as text so that the test can read them.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { currentLanguage, setAppLanguage } from '#/i18n/i18n';
import { useSettings } from '#/settings/SettingsProvider';
import { InApp } from '../InApp';
import { LanguagePickerSheet } from './LanguagePickerSheet';
import { OptionPickerSheet } from './OptionPickerSheet';
import { searchOptions } from './searchOptions';

const MACHINES = [
  { code: '123456789', label: 'Reception' },
  { code: '456000111', label: 'Workshop' },
  { code: '900800700', label: 'Workstation' },
];

// Blanks alone count as no search, and case and outer blanks don't matter. "456" also stands
// inside Reception's code and "789" at its end, but a code counts only from its beginning, so
// neither finds Reception.
test.each([
  ['   ', ['Reception', 'Workshop', 'Workstation']],
  [' WORK ', ['Workshop', 'Workstation']],
  ['456', ['Workshop']],
  ['789', []],
])('a search for "%s" leaves %j', (search, labels) => {
  expect(searchOptions(MACHINES, search).map(({ label }) => label)).toEqual(labels);
});

// `Screen` keeps the sheet mounted and only switches `visible`, so its search state would outlive
// a closing if the sheet didn't empty it.
test('a choice is told before the sheet closes, and the next search starts empty', async () => {
  const told: string[] = [];
  function Screen() {
    const [open, setOpen] = useState(true);
    return (
      <>
        <Pressable onPress={() => setOpen(true)}>
          <Text>Open</Text>
        </Pressable>
        <OptionPickerSheet
          visible={open}
          title="Machines"
          options={MACHINES}
          selected="123456789"
          onSelect={(code) => told.push(code)}
          onClose={() => {
            told.push('closed');
            setOpen(false);
          }}
          searchable
          testID="machine"
        />
      </>
    );
  }
  await render(<Screen />, { wrapper: InApp });
  const search = () => screen.getByTestId('machine-search');

  await fireEvent.changeText(search(), 'work');
  expect(screen.queryByText('Reception')).toBeNull();
  await fireEvent.press(screen.getByText('Workshop'));
  expect(told).toEqual(['456000111', 'closed']);

  // There are two ways out of the sheet, each of which has to empty the search: the choice just
  // made, and below a request to close without choosing.
  await fireEvent.press(screen.getByText('Open'));
  expect(search().props.value).toBe('');
  await fireEvent.changeText(search(), 'work');
  await fireEvent(screen.getByLabelText('Machines'), 'requestClose');
  await fireEvent.press(screen.getByText('Open'));
  expect(search().props.value).toBe('');
});

test.each([
  ['a long list only the part around the chosen option', 2000, '1500', 'PC 1500'],
  ['a short one everything, though its last option is chosen', 13, '12', 'PC 0'],
])('of %s is drawn', async (_what, count, selected, seen) => {
  // Codes and labels count from 0, so of 13 options "12" is the last.
  const options = Array.from({ length: count }, (_, at) => ({ code: `${at}`, label: `PC ${at}` }));
  const ignore = () => undefined;
  await render(
    <OptionPickerSheet
      {...{ title: 'PCs', options, selected, onSelect: ignore, onClose: ignore }}
      visible
    />,
    { wrapper: InApp },
  );
  // The long list must open far down, or PC 1500 would be missing. The short one must not lose its
  // first row because its last is chosen.
  expect(screen.getByText(seen)).toBeOnTheScreen();
  expect(screen.getAllByText(/^PC /).length).toBeLessThan(100);
});

test('choosing Arabic switches the texts, is stored, and asks for a restart that French keeps', async () => {
  // The language is held outside the rendered tree, so the test sets a known one before it starts.
  await setAppLanguage('en');
  const onClose = jest.fn();
  function State() {
    const { settings, restartNeeded } = useSettings();
    return <Text testID="state">{`${settings.language} ${restartNeeded}`}</Text>;
  }
  await render(
    <>
      <LanguagePickerSheet visible onClose={onClose} />
      <State />
    </>,
    { wrapper: InApp },
  );
  // English has the same name in both columns, so its row has no second line and the text occurs
  // once. French is found by its English name.
  expect(screen.getAllByText('English')).toHaveLength(1);
  expect(screen.getByText('French')).toBeTruthy();

  await fireEvent.press(screen.getByTestId('lang-ar'));
  // Settings are written only once the switch has resolved, hence the wait.
  await waitFor(() => expect(screen.getByTestId('state')).toHaveTextContent('ar true'));
  expect(currentLanguage()).toBe('ar');
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(screen.getByTestId('lang-ar').props.accessibilityState.selected).toBe(true);

  // The flag stays true although the language has changed again, since the sheet never lowers it.
  await fireEvent.press(screen.getByTestId('lang-fr'));
  await waitFor(() => expect(screen.getByTestId('state')).toHaveTextContent('fr true'));
});
