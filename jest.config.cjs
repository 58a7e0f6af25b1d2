module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src'],
  setupFiles: ['<rootDir>/tests/unit/likeAPhone.cjs'],
  moduleNameMapper: { '^#/(.*)$': '<rootDir>/src/$1' },
};
