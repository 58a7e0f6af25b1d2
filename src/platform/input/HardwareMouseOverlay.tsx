// The area over which an attached mouse points at the remote picture; the native view draws its pointer.
import { requireNativeComponent, UIManager, type ViewProps } from 'react-native';

const NAME = 'ZQRHardwareMouseView';
const MouseView = UIManager.hasViewManagerConfig(NAME)
  ? requireNativeComponent<ViewProps>(NAME)
  : null;

/** Shows nothing in a build without the native view. */
export function HardwareMouseOverlay(props: ViewProps) {
  return MouseView && <MouseView {...props} />;
}
