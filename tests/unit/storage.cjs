// Puts the stand-ins of nativeStorage.ts where the libraries look for their native halves.
const mockHalf = (name) => require('./nativeStorage').nativeStorage[name];
const mockDefault = (name) => ({ __esModule: true, default: mockHalf(name) });

jest.mock('../../node_modules/expo-file-system/build/ExpoFileSystem', () =>
  mockDefault('FileSystem'),
);
jest.mock('../../node_modules/expo-file-system/build/legacy/ExponentFileSystem', () =>
  mockDefault('ExponentFileSystem'),
);
// The preset puts its own mock in its place, which reads no folder.
jest.mock('expo-file-system/legacy', () => jest.requireActual('expo-file-system/legacy'));
jest.mock('../../node_modules/expo-document-picker/build/ExpoDocumentPicker', () =>
  mockDefault('ExpoDocumentPicker'),
);
jest.mock('../../node_modules/expo-sharing/build/SharingNativeModule', () =>
  mockDefault('ExpoSharing'),
);
jest.mock(
  '../../node_modules/expo-media-library/build/next/native/NativeMediaLibraryModule',
  () => {
    const half = mockHalf('ExpoMediaLibraryNext');
    return {
      NativeMediaLibraryModule: half,
      NativeAsset: half.Asset,
      NativeAlbum: half.Album,
      NativeQuery: half.Query,
    };
  },
);
