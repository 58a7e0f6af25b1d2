// In a browser the layer exists only while it shows, so that the one opened last lies on top. The
// page holds it as a dialog: Escape and the back button ask to close it, Tab stays inside, and when it
// goes the focus returns to where it was.
import { type ReactNode, type RefObject, useRef } from 'react';
import { Modal, View, type ViewInstance } from 'react-native';
import { useOpenLayer } from './openLayers';
import { SecondTapShield, useSecondTapShield } from './SecondTapShield';
import { useBackButton } from './useBackButton';

type ModalLayerProps = {
  visible: boolean;
  label: string;
  onRequestClose: () => void;
  firstFocus?: RefObject<ViewInstance | null>;
  children: ReactNode;
};

const LAYER = { dataSet: { enter: 'fade' }, tabIndex: -1 as const };

export function ModalLayer(props: ModalLayerProps) {
  useSecondTapShield(props.visible);
  useOpenLayer(props.visible);
  return props.visible ? <ShownLayer {...props} /> : null;
}

function ShownLayer({ label, onRequestClose, firstFocus, children }: ModalLayerProps) {
  const layer = useRef<ViewInstance>(null);
  useBackButton(onRequestClose);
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
