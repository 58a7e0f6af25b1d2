const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The edition is written into the code, so each edition has cached transforms of its own.
config.cacheVersion = process.env.EXPO_PUBLIC_EDITION ?? 'account';
// A module runs when it is first used, not when the app opens.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

module.exports = config;
