const { transformIgnorePatterns } = require('jest-expo/android/jest-preset');

module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  resolver: '<rootDir>/tests/unit/resolve.cjs',
  testEnvironment: '<rootDir>/tests/unit/StrictEnvironment.cjs',
  setupFiles: [
    '<rootDir>/tests/unit/likeAPhone.cjs',
    '<rootDir>/tests/unit/views.cjs',
    '<rootDir>/tests/unit/safeArea.cjs',
    '<rootDir>/tests/unit/storage.cjs',
  ],
  setupFilesAfterEnv: [
    '<rootDir>/tests/unit/patience.cjs',
    '<rootDir>/tests/unit/native/install.ts',
  ],
  moduleNameMapper: {
    '^#/(.*)$': '<rootDir>/src/$1',
    // The files that Android's bundle takes of these two.
    '^(@shopify/react-native-skia|react-native-webrtc)$': '<rootDir>/node_modules/$1/src/index.ts',
  },
  transformIgnorePatterns: transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', '(?!(@shopify/react-native-skia|'),
  ),
  // Some tests live through hundreds of days, on a slow machine too.
  testTimeout: 180_000,
  // A busy machine takes longer than Jest's half second to take a worker's memory back.
  workerGracefulExitTimeout: 10_000,
};
