module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  testEnvironment: '<rootDir>/tests/unit/StrictEnvironment.cjs',
  setupFiles: [
    '<rootDir>/tests/unit/likeAPhone.cjs',
    '<rootDir>/tests/unit/safeArea.cjs',
    '<rootDir>/tests/unit/storage.cjs',
    '<rootDir>/tests/unit/skia.cjs',
  ],
  setupFilesAfterEnv: ['<rootDir>/tests/unit/patience.cjs'],
  moduleNameMapper: { '^#/(.*)$': '<rootDir>/src/$1' },
  testTimeout: 60_000,
  // A busy machine takes longer than Jest's half second to take a worker's memory back.
  workerGracefulExitTimeout: 10_000,
};
