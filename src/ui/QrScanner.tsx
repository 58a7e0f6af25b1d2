// The whole screen becomes a camera that reads QR codes. It goes on reading until its owner closes
// it, since the owner knows which codes count.
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '#/i18n/i18n';
import { giveCameraBack } from '#/platform/capture/cameraLoan';
import { QrCamera } from '#/platform/capture/QrCamera';
import { IconButton } from './IconButton';
import { ModalLayer } from './ModalLayer';
import { SlideUp } from './SlideUp';
import { font, radius, space } from './theme';

type QrScannerProps = {
  visible: boolean;
  /** What to point the camera at. */
  hint: string;
  onRead: (text: string) => void;
  onClose: () => void;
};

export function QrScanner({ visible, hint, onRead, onClose }: QrScannerProps) {
  const t = useTexts();
  const insets = useSafeAreaInsets();
  useEffect(() => (visible ? giveCameraBack : undefined), [visible]);
  return (
    <ModalLayer visible={visible} label={hint} onRequestClose={onClose}>
      <SlideUp style={styles.screen}>
        {visible && <QrCamera onRead={onRead} />}
        <View pointerEvents="none" style={styles.aim}>
          <View style={styles.frame} />
          <Text style={styles.hint}>{hint}</Text>
        </View>
        <View style={[styles.close, { top: insets.top + space.md }]}>
          <IconButton
            name="close"
            color="#ffffff"
            accessibilityLabel={t('common.cancel')}
            onPress={onClose}
          />
        </View>
      </SlideUp>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000000', overflow: 'hidden' },
  aim: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xl,
    padding: space.xl,
  },
  frame: {
    width: 240,
    height: 240,
    borderRadius: radius.xl,
    borderWidth: 3,
    borderColor: 'rgba(255,255,255,0.9)',
  },
  hint: {
    maxWidth: 320,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: 'rgba(0,0,0,0.6)',
    color: '#ffffff',
    fontSize: font.body,
    textAlign: 'center',
  },
  close: {
    position: 'absolute',
    end: space.lg,
    borderRadius: radius.pill,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
});
