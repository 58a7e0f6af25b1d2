// Android's view, as far as it can refuse what it is given.
import { Component, createElement } from 'react';
import type { ViewProps } from 'react-native';

type NativeProps = ViewProps & { onClick?: unknown };

/** A view that isn't focusable has no click listener. A screen reader that presses it touches its middle
 * instead, and with that whatever lies there. */
function isOutOfReach({ accessible, focusable, onClick, ...props }: NativeProps): boolean {
  const isHidden = props.importantForAccessibility === 'no-hide-descendants';
  return accessible !== false && !isHidden && onClick !== undefined && focusable === false;
}

export default class NativeView extends Component<NativeProps> {
  static displayName = 'View';

  override render() {
    const { accessibilityLabel } = this.props;
    if (isOutOfReach(this.props)) {
      throw new Error(`A screen reader finds "${accessibilityLabel}", and can't press it`);
    }
    return createElement('View', this.props);
  }
}

const METHODS = ['measure', 'measureInWindow', 'measureLayout', 'setNativeProps', 'focus', 'blur'];
for (const method of METHODS) {
  Object.defineProperty(NativeView.prototype, method, { value: jest.fn() });
}
