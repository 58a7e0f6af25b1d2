import { render, screen } from '@testing-library/react-native';
import { App } from './App';

test('shows', async () => {
  await render(<App />);
  expect(screen.root).toBeTruthy();
});
