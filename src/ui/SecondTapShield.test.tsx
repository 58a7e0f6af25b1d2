import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { holdClock } from '../../tests/unit/holdClock';
import { LayoutRoot } from './LayoutRoot';
import { ModalLayer } from './ModalLayer';

holdClock();

const app = (isOpen: boolean) => (
  <LayoutRoot>
    <ModalLayer visible={isOpen} label="Question" onRequestClose={() => {}}>
      <Text>Yes</Text>
    </ModalLayer>
  </LayoutRoot>
);
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));
const shield = () => screen.queryByTestId('second tap');

async function closeAfterTap(milliseconds: number) {
  const { rerender, root } = await render(app(true));
  if (root) await fireEvent(root, 'touchEndCapture', { nativeEvent: { pageX: 100, pageY: 300 } });
  await wait(milliseconds);
  await rerender(app(false));
}

test('what a tap has uncovered is out of that finger’s reach for a moment', async () => {
  await closeAfterTap(50);
  expect(shield()).toHaveStyle({ start: 60, top: 260, width: 80, height: 80 });
  await wait(350);
  expect(shield()).toBeNull();
});

test('a layer that goes long after the last tap leaves nothing behind', async () => {
  await closeAfterTap(2000);
  expect(shield()).toBeNull();
});
