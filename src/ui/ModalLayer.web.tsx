// In a browser the layer exists only while it shows, so that the one opened last lies on top. The
// page holds it as a dialog: Escape asks to close it, Tab stays inside, and when it goes the focus
// returns to where it was.
import { type ReactNode, type RefObject, useRef } from 'react';
import { Modal, View, type ViewInstance } from 'react-native';
import { SecondTapShield, useSecondTapShield } from './SecondTapShield';

type ModalLayerProps = {
  visible: boolean;
  label: string;
  onRequestClose: () => void;
  firstFocus?: RefObject<ViewInstance | null>;
  children: ReactNode;
};

const LAYER = { dataSet: { enter: 'fade' }, tabIndex: -1 as const };

export function ModalLayer({
  visible,
  label,
  onRequestClose,
  firstFocus,
  children,
}: ModalLayerProps) {
  useSecondTapShield(visible);
  const layer = useRef<ViewInstance>(null);
  if (!visible) return null;
  return (
    <Modal
      transparent
      aria-label={label}
      onRequestClose={onRequestClose}
      onShow={() => (firstFocus?.current ?? layer.current)?.focus()}
    >
      <View ref={layer} {...LAYER} style={{ flex: 1, outlineWidth: 0 }}>
        {children}
        <SecondTapShield />
      </View>
    </Modal>
  );
}
