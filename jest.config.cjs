module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  setupFiles: ['<rootDir>/tests/unit/likeAPhone.cjs', '<rootDir>/tests/unit/safeArea.cjs'],
  moduleNameMapper: { '^#/(.*)$': '<rootDir>/src/$1' },
};
