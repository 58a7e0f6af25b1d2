module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  setupFiles: [
    '<rootDir>/tests/unit/likeAPhone.cjs',
    '<rootDir>/tests/unit/safeArea.cjs',
    '<rootDir>/tests/unit/skia.cjs',
  ],
  setupFilesAfterEnv: ['<rootDir>/tests/unit/patience.cjs'],
  moduleNameMapper: { '^#/(.*)$': '<rootDir>/src/$1' },
  testTimeout: 60_000,
};
