// npm run android, npm run ios: makes the phone project of an edition, in android/ or ios/, or brings the one that is
// there up to date, and opens it. What has been changed by hand stays.
//
//   npm run android                                      Merrow, with the server of this machine in the emulator
//   npm run ios -- vosk --server=https://example.org     another edition and its server, in ios-vosk/
//
// Push messages need the file that the push service gives for each app. Put it into the project and run this again:
// android/app/google-services.json, ios/App/App/GoogleService-Info.plist
import { existsSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { android, ios } from './phone-projects.mjs';
import { buildOrStop, main, readArguments, root, tool, Trouble } from './workspace.mjs';

/** How a simulated phone reaches the machine that it runs on. */
const thisMachine = { android: 'http://10.0.2.2:8100', ios: 'http://localhost:8100' };

main(async () => {
  const [platform, ...words] = process.argv.slice(2);
  if (!(platform in thisMachine)) throw new Trouble('Name the platform: android or ios.');
  const { edition, server = thisMachine[platform] } = readArguments(words);
  const { AppConfig } = await import(`../src/editions/${edition}.edition.ts`);
  const name = edition === 'merrow' ? platform : `${platform}-${edition}`;
  const folder = join(root, name);

  console.log(`Building ${AppConfig.appName} for ${server} …`);
  const webDir = `dist/phones/${name}`;
  await buildOrStop({ edition, server, into: join(root, webDir), forWeb: false });
  // A page that came over https may not ask a plain http server.
  const isPlain = server.startsWith('http:');
  const config = {
    appId: AppConfig.appId,
    appName: AppConfig.appName,
    webDir,
    [platform]: { path: name },
    server: isPlain ? { androidScheme: 'http', cleartext: true } : {},
    plugins: { SplashScreen: { launchAutoHide: false } },
    experimental: { ios: { spm: swiftPackages } },
  };
  writeFileSync(join(root, 'capacitor.config.json'), `${JSON.stringify(config, null, 2)}\n`);

  const isNew = !existsSync(folder);
  const { begin, update } = platform === 'android' ? android(folder) : ios(folder);
  try {
    const { ok, output } = await capacitor(isNew ? 'add' : 'sync', platform);
    if (!ok) throw new Trouble(`${output}\nThe project in ${name}/ could not be ${isNew ? 'made' : 'updated'}.`);
    if (isNew) begin(AppConfig);
    update(AppConfig, isPlain);
  } catch (error) {
    if (isNew) rmSync(folder, { recursive: true, force: true });
    throw error;
  }
  const program = platform === 'android' ? 'Android Studio' : 'Xcode, on a Mac';
  console.log(`The project in ${name}/ is ${isNew ? 'new' : 'up to date'}. Open it with ${program}.`);
  await capacitor('open', platform);
});

const capacitor = (...words) => tool('@capacitor/cli/bin/capacitor', words);

const swiftPackages = {
  swiftToolsVersion: '6.1',
  packageOptions: { '@capacitor-firebase/messaging': { symlink: true } },
  // The event log needs no advertising id.
  packageTraits: { '@capacitor-firebase/analytics': ['AnalyticsWithoutAdIdSupport'] },
};
