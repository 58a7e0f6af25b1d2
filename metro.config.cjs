const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The edition and the addresses are written into the code: what was cached for other settings would
// put theirs into this build.
config.cacheVersion = Object.entries(process.env)
  .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
  .sort()
  .join();
// A module runs when it is first used, not when the app opens.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

const libraryBase64 = require.resolve('./src/platform/webrtc/libraryBase64.ts');
config.resolver.resolveRequest = (context, name, platform) =>
  name === 'base64-js' && context.originModulePath.includes('react-native-webrtc')
    ? { type: 'sourceFile', filePath: libraryBase64 }
    : context.resolveRequest(context, name, platform);

module.exports = config;
