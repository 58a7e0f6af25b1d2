import { fireEvent, render, screen } from '@testing-library/react-native';
import { InApp } from './InApp';
import { PrimaryButton } from './PrimaryButton';

test.each([
  ['idle', {}, 1],
  ['loading', { loading: true }, 0],
  ['disabled', { disabled: true }, 0],
])(
  '%s: the label is announced, and only an idle button takes presses',
  async (_state, props, presses) => {
    const onPress = jest.fn();
    await render(<PrimaryButton label="Connect" onPress={onPress} {...props} />, {
      wrapper: InApp,
    });
    const button = screen.getByRole('button', { name: 'Connect' });
    await fireEvent.press(button);
    expect(onPress).toHaveBeenCalledTimes(presses);
    expect(button.props.accessibilityState).toMatchObject({
      busy: 'loading' in props,
      disabled: presses === 0,
    });
  },
);
