// Puts the native halves under the libraries' own JavaScript, fresh for each test.
import { crashes, offerModule } from './bridge';
import { resetCapture } from './nativeCapture';
import { keyStore, offerDevice, refusedPermissions, resetPhone } from './nativeDevice';
import { offerNotifications, resetNotices } from './nativeNotifications';
import { resetSkia, skiaModule } from './nativeSkia';
import { peers, webRtcModule } from './nativeWebRtc';

offerModule('WebRTCModule', webRtcModule);
offerModule('RNSkiaModule', skiaModule);
offerDevice();
offerNotifications();

// The preset would prefer these libraries' own mocks, which do nothing.
jest.mock('../../../node_modules/expo-clipboard/build/ExpoClipboard', () => ({
  __esModule: true,
  default: globalThis.expo.modules.ExpoClipboard,
}));
jest.mock('../../../node_modules/expo-crypto/build/ExpoCrypto', () => ({
  __esModule: true,
  default: globalThis.expo.modules.ExpoCrypto,
}));

beforeEach(() => {
  peers.length = 0;
  refusedPermissions.clear();
  keyStore.clear();
  resetPhone();
  resetCapture();
  resetNotices();
  resetSkia();
});

afterEach(() => {
  const [crash] = crashes.splice(0);
  if (crash) throw new Error('A native half has failed', { cause: crash });
});
