// Whether this device may photograph and film what the app shows.
import { requireOptionalNativeModule } from 'expo';

type ScreenCapture = {
  preventScreenCapture(): Promise<void>;
  allowScreenCapture(): Promise<void>;
};

const native = requireOptionalNativeModule<ScreenCapture>('ExpoScreenCapture');

export function forbidScreenCapture(): void {
  native?.preventScreenCapture().catch(() => undefined);
}

export function allowScreenCapture(): void {
  native?.allowScreenCapture().catch(() => undefined);
}
