module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  setupFiles: [
    '<rootDir>/tests/unit/likeAPhone.cjs',
    '<rootDir>/tests/unit/safeArea.cjs',
    '<rootDir>/tests/unit/skia.cjs',
  ],
  moduleNameMapper: { '^#/(.*)$': '<rootDir>/src/$1' },
};
