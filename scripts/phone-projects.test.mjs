/*
 * Unpacks the project templates that Capacitor ships into a temporary folder, and runs `begin`
 * once and `update` several times over them, as repeated starts would. Between the updates the
 * tests edit files by hand, then read the results as text: additions must be there once, and
 * manual changes must survive.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { android, ios } from './phone-projects.mjs';
import { root } from './workspace.mjs';

const { AppConfig } = await import('../src/editions/merrow.edition.ts');

let folder;
beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'project-'))));
afterEach(() => rmSync(folder, { recursive: true }));

/** A project as Capacitor begins it. */
function template(name) {
  execFileSync('tar', ['xzf', join(root, 'node_modules/@capacitor/cli/assets', name), '-C', folder]);
}
const read = file => readFileSync(join(folder, file), 'utf8');
const byHand = (file, place, text) => writeFileSync(join(folder, file), read(file).replace(place, text));
/**
 * Takes the word literally, not as a pattern: a text with two occurrences splits into three
 * pieces, which gives 2.
 */
const times = (text, word) => text.split(word).length - 1;

it('an Android project takes what the app needs, and keeps what was changed by hand', () => {
  template('android-template.tar.gz');
  const project = android(folder);
  project.begin(AppConfig);
  project.update(AppConfig, true);
  const manifest = 'app/src/main/AndroidManifest.xml';
  // The order matters: the icon belongs inside the application element, the permissions after it.
  // `[^]*` also runs across line breaks.
  expect(read(manifest)).toMatch(/push_icon[^]*<\/application>[^]*CAMERA[^]*ACCESS_LOCAL_NETWORK/);
  for (const feature of ['camera', 'microphone', 'location'])
    expect(times(read(manifest), `android.hardware.${feature}" android:required="false"`), feature).toBe(1);
  expect(existsSync(join(folder, 'app/src/main/res/drawable-xxxhdpi/push_icon.png'))).toBe(true);

  byHand('app/build.gradle', /applicationId ".*"/, 'applicationId "com.club.app"');
  byHand('app/build.gradle', /versionCode \d+/, 'versionCode 999999');
  byHand(manifest, '</manifest>', '    <uses-permission android:name="android.permission.NFC" />\n</manifest>');
  writeFileSync(join(folder, 'app/release.jks'), 'key');
  // No longer a plain http server: the permission for the local network has to go, while the
  // others must not be added twice.
  project.update(AppConfig, false);
  expect(read('app/build.gradle')).toMatch(/"com.club.app"[^]*versionCode 999999/);
  expect(read(manifest)).toMatch(/NFC/);
  expect(read(manifest)).not.toMatch(/ACCESS_LOCAL_NETWORK/);
  expect(times(read(manifest), 'permission.CAMERA')).toBe(1);
  expect(existsSync(join(folder, 'app/release.jks'))).toBe(true);

  // The version counts as 100 * 10000 + 0 * 100 + 1 = 1000001. That is above the 999999 set by
  // hand, so now both number and name are replaced.
  project.update({ ...AppConfig, releaseVersion: '100.0.1' }, false);
  expect(read('app/build.gradle')).toMatch(/versionCode 1000001\s+versionName "100.0.1"/);
});

it('an iOS project takes the settings of the push service in, once they are there', () => {
  template('ios-spm-template.tar.gz');
  const project = ios(folder);
  const file = 'App/App.xcodeproj/project.pbxproj';
  project.begin(AppConfig);
  project.update(AppConfig, true);
  const facts = read('App/App/Info.plist');
  expect(facts).toMatch(/NSCameraUsageDescription[^]*NSAllowsLocalNetworking/);
  // Without these the store sends the app back, or asks at each upload.
  for (const name of [
    'NSPhotoLibraryAddUsageDescription',
    'NSLocationAlwaysAndWhenInUseUsageDescription',
    'ITSAppUsesNonExemptEncryption',
  ])
    expect(times(facts, `<key>${name}</key>`), name).toBe(1);
  expect(read(file)).not.toMatch(/GoogleService/);

  // Its presence alone decides whether the project names it, so it can be empty.
  writeFileSync(join(folder, 'App/App/GoogleService-Info.plist'), '');
  project.update(AppConfig, true);
  // Once more, since a second run must not add the entries again.
  project.update(AppConfig, true);
  // The comma at the end picks the entry in the list of resources, not the line that defines it.
  const [, number] = /(\w+) \/\* GoogleService-Info.plist in Resources \*\/,/.exec(read(file));
  // The definition and that list make two. Had the entry kept the number of the pictures it is
  // copied from, there would be more.
  expect(times(read(file), number)).toBe(2);
  expect(times(read(file), 'path = GoogleService-Info.plist')).toBe(1);
});
