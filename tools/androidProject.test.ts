// The Android project that the build settings make. No SDK is needed to write it.
import assert from 'node:assert/strict';
import { execFile } from 'node:child_process';
import { cp, mkdtemp, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type TestContext, test } from 'node:test';
import { promisify } from 'node:util';

const ROOT = join(import.meta.dirname, '..');

async function prebuild(
  context: TestContext,
  settings: Record<string, string>,
  changeConfig = (source: string) => source,
) {
  const folder = await mkdtemp(join(tmpdir(), 'android-project-'));
  context.after(() => rm(folder, { recursive: true }));
  await cp(join(ROOT, 'package.json'), join(folder, 'package.json'));
  const config = await readFile(join(ROOT, 'app.config.ts'), 'utf8');
  await writeFile(join(folder, 'app.config.ts'), changeConfig(config));
  for (const name of ['assets', 'node_modules', 'plugins', 'src']) {
    await symlink(join(ROOT, name), join(folder, name));
  }
  await writeFile(join(folder, 'push.json'), '{"project_info":{}}');
  const { PATH, HOME } = process.env;
  await promisify(execFile)(
    process.execPath,
    [join(ROOT, 'node_modules/expo/bin/cli'), 'prebuild', '-p', 'android', '--no-install'],
    {
      cwd: folder,
      env: { PATH, HOME, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...settings },
    },
  );
  const read = (name: string) => readFile(join(folder, 'android/app', name), 'utf8');
  const manifest = await read('src/main/AndroidManifest.xml');
  const permissions = [...manifest.matchAll(/<uses-permission [^>]*permission\.(\w+)"[^>]*>/g)];
  const named = (removed: boolean) =>
    permissions.filter(([tag]) => tag.includes('"remove"') === removed).map(([, name]) => name);
  const gradle = await read('build.gradle');
  return { read, manifest, gradle, asked: named(false), removed: named(true) };
}

test('a release asks for what the app needs, and takes its ID, key, version and push from settings', async (context) => {
  const { read, manifest, gradle, asked, removed } = await prebuild(context, {
    EXPO_PUBLIC_API_URL: 'https://api.example.org:8443',
    TRESOLVA_APPLICATION_ID: 'org.example.help',
    TRESOLVA_VERSION_CODE: '42',
    TRESOLVA_PUSH_CONFIG: 'push.json',
    TRESOLVA_KEYSTORE_PASSWORD: 'a secret',
  });
  assert.ok(asked.includes('ACCESS_NETWORK_STATE'));
  assert.deepEqual(
    asked.filter((name) => name?.startsWith('READ_')),
    [],
  );
  // A library's own manifest, or the template, would bring them in.
  assert.ok(removed.includes('READ_MEDIA_IMAGES'));
  // Once the app's own native modules are linked, their manifest brings it in.
  assert.ok(!asked.includes('SYSTEM_ALERT_WINDOW') && !removed.includes('SYSTEM_ALERT_WINDOW'));
  assert.match(manifest, /android:scheme="zqr"/);
  assert.match(manifest, /android:host="api\.example\.org" android:port="8443"/);
  assert.match(manifest, /usesCleartextTraffic="false"/);
  // Neither a keyboard that is plugged in nor another size of letters may cost a session its window.
  const claimed = manifest.match(/configChanges="([^"]*)"/)?.[1]?.split('|') ?? [];
  const changes = ['orientation', 'keyboard', 'navigation', 'fontScale', 'fontWeightAdjustment'];
  assert.deepEqual(
    [...changes, 'density'].filter((change) => !claimed.includes(change)),
    [],
  );
  assert.match(gradle, /applicationId 'org\.example\.help'/);
  assert.match(gradle, /versionCode 42\n/);
  assert.ok(
    gradle.lastIndexOf('signingConfigs.debug') < gradle.indexOf('release.signingConfig = null'),
  );
  assert.ok(!gradle.includes('a secret'));
  assert.match(gradle, /com\.google\.gms\.google-services/);
  assert.equal(await read('google-services.json'), '{"project_info":{}}');
});

test('a build for the lab may speak plain http, and claims none of its links', async (context) => {
  const { manifest } = await prebuild(context, {
    EXPO_PUBLIC_API_URL: 'http://localhost:4780/api',
    EXPO_PUBLIC_SITE_URL: 'http://localhost:4780',
    EXPO_PUBLIC_SIGNALING_URL: 'http://localhost:4780',
  });
  assert.match(manifest, /usesCleartextTraffic="true"/);
  assert.doesNotMatch(manifest, /autoVerify|localhost/);
});

test('what Android draws for the app by itself is its own', async (context) => {
  const { read, manifest } = await prebuild(context, {});
  const resource = (name: string) => read(`src/main/res/${name}.xml`);
  assert.match(
    manifest,
    /"expo\.modules\.notifications\.default_notification_icon" android:resource="@drawable\/ic_notification"/,
  );
  assert.match(await resource('drawable/ic_notification'), /<vector /);
  const styles = await resource('values/styles');
  assert.match(styles, /SplashScreen"[\s\S]*"android:windowBackground">@drawable\/start_screen</);
  assert.match(await resource('drawable/start_screen'), /@color\/start_ground[\s\S]*start_icon/);
  assert.match(await resource('drawable/start_icon'), /<vector /);
  assert.match(await resource('values/start_screen'), /name="start_ground"/);
  // Each text that the library shows while the screen is filmed.
  const library = 'node_modules/react-native-webrtc/android/src/main/res/values/strings.xml';
  const german = await resource('values-de/sharing_notice');
  for (const [name] of (await readFile(join(ROOT, library), 'utf8')).matchAll(/name="\w+"/g)) {
    assert.ok(german.includes(name), name);
  }
});

test('the screen can be filmed while its user works in another app, and the system lists the service under the name of the edition', async (context) => {
  const { read, asked, manifest } = await prebuild(
    context,
    { EXPO_PUBLIC_EDITION: 'quick-support' },
    // As the plugin of a native module would.
    (source) => source.replace("'CAMERA',", "'CAMERA', 'SYSTEM_ALERT_WINDOW',"),
  );
  const kotlin = (name: string) => read(`src/main/java/com/halvenor/tresolva/brisk/${name}.kt`);
  assert.ok(asked.includes('SYSTEM_ALERT_WINDOW'));
  // Both editions may be on one phone, and the links are for the other.
  assert.doesNotMatch(manifest, /android:scheme="zqr"/);
  assert.ok(asked.includes('FOREGROUND_SERVICE'));
  assert.ok(asked.includes('FOREGROUND_SERVICE_MEDIA_PROJECTION'));
  assert.ok(asked.includes('WAKE_LOCK'));
  assert.match(
    await kotlin('MainApplication'),
    /loadReactNative\(this\)\n[^}]*\n {4}setUpWebRTC\(this, reactHost\)\n {2}}/,
  );
  assert.match(await kotlin('WebRTCSetUp'), /^package com\.halvenor\.tresolva\.brisk\n/);
  // Whatever the release of Android, and however the app was opened.
  assert.match(
    await kotlin('MainActivity'),
    /fun invokeDefaultOnBackPressed\(\) \{\n *if \(!moveTaskToBack\(false\)\)/,
  );
  assert.match(
    await read('src/main/res/values-de/service_labels.xml'),
    />Tresolva Brisk-Tastatur</,
  );
});

test('a version code that is no number, or an ID that is none, stops the build', async (context) => {
  for (const [name, value] of [
    ['TRESOLVA_VERSION_CODE', '1.2'],
    ['TRESOLVA_APPLICATION_ID', 'tresolva'],
  ] as const) {
    await assert.rejects(prebuild(context, { [name]: value }), new RegExp(name));
  }
});
