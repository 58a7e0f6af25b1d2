// Signs a release with the publisher's key. Gradle reads the key's settings itself, so no password is
// written into the project; without them a release is unsigned, never signed with the template's key.
import type { ExpoConfig } from 'expo/config';
import { withAppBuildGradle } from 'expo/config-plugins';

const RELEASE_KEY = `
android {
    buildTypes.release.signingConfig = null
    if (System.getenv('TRESOLVA_KEYSTORE')) {
        buildTypes.release.signingConfig = signingConfigs.create('release') {
            storeFile = file(System.getenv('TRESOLVA_KEYSTORE'))
            storePassword = System.getenv('TRESOLVA_KEYSTORE_PASSWORD')
            keyAlias = System.getenv('TRESOLVA_KEY_ALIAS')
            keyPassword = System.getenv('TRESOLVA_KEY_PASSWORD')
        }
    }
}
`;

export function withReleaseKey(config: ExpoConfig): ExpoConfig {
  return withAppBuildGradle(config, (project) => {
    // Last in the file, so that it overrules whatever the template says.
    project.modResults.contents =
      project.modResults.contents.replace(RELEASE_KEY, '') + RELEASE_KEY;
    return project;
  });
}
