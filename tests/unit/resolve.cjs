// Finds modules as the bundler does for Android where that differs from Jest's own way.
const { resolver } = require('jest-expo/android/jest-preset');

const resolveForPhone = require(resolver);
const libraryBase64 = require.resolve('../../src/platform/webrtc/libraryBase64.ts');

module.exports = (name, options) =>
  name === 'base64-js' && options.basedir.includes('react-native-webrtc')
    ? libraryBase64
    : resolveForPhone(name, options);
