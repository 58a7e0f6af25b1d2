// Phone or tablet: decided once, when the app starts.
import { Dimensions } from 'react-native';
import { deviceType } from '#/platform/device/deviceFacts';

const DEVICE_TYPE_UNKNOWN = 0;
const DEVICE_TYPE_TABLET = 2;

const TABLET_MIN_SHORTER_SIDE = 600;

function computeIsTablet(
  type: number | null | undefined,
  window: { width: number; height: number },
): boolean {
  if (type === DEVICE_TYPE_TABLET) return true;
  if (type === null || type === undefined || type === DEVICE_TYPE_UNKNOWN) {
    return Math.min(window.width, window.height) >= TABLET_MIN_SHORTER_SIDE;
  }
  return false;
}

function deviceI18nContext(isTablet: boolean): 'tablet' | undefined {
  return isTablet ? 'tablet' : undefined;
}

export const IS_TABLET: boolean = computeIsTablet(deviceType, Dimensions.get('window'));
/** The context that picks the texts which say "tablet" in place of "phone". */
export const DEVICE_CTX: 'tablet' | undefined = deviceI18nContext(IS_TABLET);
