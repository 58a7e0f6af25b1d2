const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The edition is written into the code, so each edition has cached transforms of its own.
config.cacheVersion = process.env.EXPO_PUBLIC_EDITION ?? 'account';

module.exports = config;
