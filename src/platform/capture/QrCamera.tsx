// The back camera's picture, read for QR codes while it shows.
import { Camera, CameraView } from 'expo-camera';
import { StyleSheet } from 'react-native';

/** Whether the app may use the camera; asks the user when they have not decided yet. */
export async function askForCamera(): Promise<boolean> {
  try {
    return (await Camera.requestCameraPermissionsAsync()).granted;
  } catch {
    return false;
  }
}

export function QrCamera({ onRead }: { onRead: (text: string) => void }) {
  return (
    <CameraView
      style={StyleSheet.absoluteFill}
      facing="back"
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={({ data }) => onRead(data)}
    />
  );
}
