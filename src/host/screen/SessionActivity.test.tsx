import { fireEvent, render, screen } from '@testing-library/react-native';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { makeSessionEvent } from '../events/sessionEvents';
import { SessionActivity } from './SessionActivity';

const come = (name: string, at: Date) =>
  makeSessionEvent(
    { kind: 'viewerJoined', viewerId: name, label: name, mode: 'control' },
    at.getTime(),
  );

test('a list that lies open for days says on which of them somebody came', async () => {
  const events = [
    come('cy', new Date(2026, 4, 3, 8, 5)),
    come('bob', new Date(2026, 4, 2, 17, 30)),
    come('ada', new Date(2026, 4, 2, 9, 0)),
  ];
  await render(<SessionActivity events={events} />, { wrapper: SettingsProvider });
  await fireEvent.press(screen.getByRole('button', { name: 'Show activity' }));
  expect(screen.getAllByText(/\d\d:\d\d$/).map(({ props }) => props.children)).toEqual([
    'May 3, 2026\n08:05',
    'May 2, 2026\n17:30',
    '09:00',
  ]);
});
