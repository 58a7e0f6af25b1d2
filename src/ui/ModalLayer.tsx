// A layer over the whole app that keeps everything below it out of reach while it shows. The back
// button asks it to close.
import type { ReactNode, RefObject } from 'react';
import { Modal, type ViewInstance } from 'react-native';
import { useOpenLayer } from './openLayers';
import { SecondTapShield, useSecondTapShield } from './SecondTapShield';

type ModalLayerProps = {
  visible: boolean;
  /** Its name for screen readers. */
  label: string;
  onRequestClose: () => void;
  /** What a keyboard's user meets first; without it, the layer itself. */
  firstFocus?: RefObject<ViewInstance | null>;
  children: ReactNode;
};

export function ModalLayer({ visible, label, onRequestClose, children }: ModalLayerProps) {
  useSecondTapShield(visible);
  useOpenLayer(visible);
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      visible={visible}
      aria-label={label}
      onRequestClose={onRequestClose}
    >
      {children}
      <SecondTapShield />
    </Modal>
  );
}
