// npm run android, npm run ios: makes the phone project of an edition anew, in android/ or ios/, and opens it.
//
//   npm run android                                      Merrow, with the server of this machine in the emulator
//   npm run ios -- vosk --server=https://example.org     another edition and its server
//
// Push messages need the file that the push service gives for each app. Put it into the project; it stays there:
// android/app/google-services.json, ios/App/App/GoogleService-Info.plist
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { buildEdition, readArguments } from './build.mjs';
import { install, main, root, tool, Trouble } from './workspace.mjs';

/** What the app asks a member for, and the sentence that says why. */
const permissions = [
  {
    why: 'Take photos and videos for your cards, messages and profile.',
    android: ['CAMERA'],
    ios: 'NSCameraUsageDescription',
  },
  { why: 'Choose photos for your cards, messages and profile.', android: [], ios: 'NSPhotoLibraryUsageDescription' },
  {
    why: 'Record voice messages, and videos with their sound.',
    android: ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'],
    ios: 'NSMicrophoneUsageDescription',
  },
  {
    why: 'Find your home location, so that you need not type it.',
    android: ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
    ios: 'NSLocationWhenInUseUsageDescription',
  },
  { why: 'Hear of replies, messages and invitations.', android: ['POST_NOTIFICATIONS'] },
];

/** How a simulated phone reaches the machine that it runs on. */
const thisMachine = { android: 'http://10.0.2.2:8100', ios: 'http://localhost:8100' };
const pushSettings = { android: 'app/google-services.json', ios: 'App/App/GoogleService-Info.plist' };

main(async () => {
  const [platform, ...words] = process.argv.slice(2);
  if (!(platform in thisMachine)) throw new Trouble('Name the platform: android or ios.');
  const { edition, server: named } = readArguments(words);
  const server = named || thisMachine[platform];
  await install();
  const { AppConfig } = await import(`../src/editions/${edition}.ts`);

  console.log(`Building ${AppConfig.appName} for ${server} …`);
  configure(AppConfig, await buildEdition(edition, server), server);
  const push = join(root, platform, pushSettings[platform]);
  const settings = existsSync(push) && readFileSync(push);
  rmSync(join(root, platform), { recursive: true, force: true });
  const { ok, output } = await capacitor('add', platform);
  if (!ok) throw new Trouble(`${output}\nThe ${platform} project could not be made.`);
  if (settings) writeFileSync(push, settings);
  (platform === 'android' ? finishAndroid : finishIos)(AppConfig, server);

  console.log(`The project stands in ${platform}/.`);
  if (!(await capacitor('open', platform)).ok)
    console.log(`Open it with ${platform === 'android' ? 'Android Studio' : 'Xcode, on a Mac'}.`);
});

const capacitor = (...words) => tool('@capacitor/cli/bin/capacitor', words);

function configure({ appName }, folder, server) {
  const isPlain = server.startsWith('http:');
  const config = {
    appId: `org.example.${appName.toLowerCase()}`,
    appName,
    webDir: relative(root, folder),
    // A page that came over https may not ask a plain http server.
    server: isPlain ? { androidScheme: 'http', cleartext: true } : {},
    plugins: { SplashScreen: { launchAutoHide: false } },
    experimental: { ios: { spm: { packageOptions: { '@capacitor-firebase/messaging': { symlink: true } } } } },
  };
  writeFileSync(join(root, 'capacitor.config.json'), `${JSON.stringify(config, null, 2)}\n`);
}

function finishAndroid(config) {
  const app = join(root, 'android/app');
  const resources = join(app, 'src/main/res');
  const asked = permissions
    .filter(({ android }) => android.length)
    .map(({ why, android }) =>
      [
        `    <!-- ${why} -->`,
        ...android.map(name => `    <uses-permission android:name="android.permission.${name}" />`),
      ].join('\n'),
    );
  change(join(app, 'src/main/AndroidManifest.xml'), {
    '<manifest ': '<manifest xmlns:tools="http://schemas.android.com/tools" ',
    '</manifest>': `${asked.join('\n')}
    <!-- The event log needs no advertising id. -->
    <uses-permission android:name="com.google.android.gms.permission.AD_ID" tools:node="remove" />
</manifest>`,
  });
  change(join(app, 'build.gradle'), {
    'versionCode 1': `versionCode ${versionNumber(config)}`,
    'versionName "1.0"': `versionName "${config.releaseVersion}"`,
  });

  // One large picture for all screens; the system makes it smaller.
  for (const folder of readdirSync(resources)) {
    if (folder.startsWith('mipmap-') && !folder.includes('anydpi'))
      rmSync(join(resources, folder), { recursive: true });
    if (folder.startsWith('drawable')) rmSync(join(resources, folder, 'splash.png'), { force: true });
  }
  for (const name of ['ic_launcher', 'ic_launcher_round', 'ic_launcher_foreground'])
    copyIcon(config, join(resources, `mipmap-xxxhdpi/${name}.png`));
  change(join(resources, 'values/ic_launcher_background.xml'), { '#FFFFFF': config.accent.light });
  write(join(resources, 'drawable/splash.xml'), launchGround('#EDF2F3'));
  write(join(resources, 'drawable-night/splash.xml'), launchGround('#0B1417'));
}

const launchGround = colour => `<?xml version="1.0" encoding="utf-8"?>
<shape xmlns:android="http://schemas.android.com/apk/res/android">
    <solid android:color="${colour}" />
</shape>
`;

function finishIos(config, server) {
  const project = join(root, 'ios/App');
  const app = join(project, 'App');
  const asked = permissions
    .filter(({ ios }) => ios)
    .map(({ why, ios }) => `\t<key>${ios}</key>\n\t<string>${why}</string>\n`);
  const plain =
    '\t<key>NSAppTransportSecurity</key>\n\t<dict>\n\t\t<key>NSAllowsLocalNetworking</key>\n\t\t<true/>\n\t</dict>\n';
  change(join(app, 'Info.plist'), {
    '</dict>\n</plist>': `${asked.join('')}${server.startsWith('http:') ? plain : ''}</dict>\n</plist>`,
  });
  change(join(project, 'App.xcodeproj/project.pbxproj'), {
    'MARKETING_VERSION = 1.0;': `MARKETING_VERSION = ${config.releaseVersion};`,
    'CURRENT_PROJECT_VERSION = 1;': `CURRENT_PROJECT_VERSION = ${versionNumber(config)};`,
    'CODE_SIGN_STYLE = Automatic;':
      'CODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\t\t\t\tCODE_SIGN_STYLE = Automatic;',
  });
  write(
    join(app, 'App.entitlements'),
    `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
\t<key>aps-environment</key>
\t<string>development</string>
</dict>
</plist>
`,
  );
  change(join(app, 'AppDelegate.swift'), { [/\n}\s*$/.source]: `\n${pushHandlers}}\n` }, true);
  copyIcon(config, join(app, 'Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png'));
  change(join(app, 'Base.lproj/LaunchScreen.storyboard'), { ' image="Splash"': '' });
}

/** Hands the phone's push token, and silent messages, to the push plug-in. */
const pushHandlers = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }

    func application(
        _ application: UIApplication,
        didReceiveRemoteNotification userInfo: [AnyHashable: Any],
        fetchCompletionHandler completionHandler: @escaping (UIBackgroundFetchResult) -> Void
    ) {
        let name = Notification.Name("didReceiveRemoteNotification")
        NotificationCenter.default.post(name: name, object: completionHandler, userInfo: userInfo)
    }
`;

const versionNumber = ({ releaseVersion }) =>
  releaseVersion.split('.').reduce((number, part) => number * 100 + Number(part), 0);

function copyIcon({ appName }, to) {
  mkdirSync(dirname(to), { recursive: true });
  copyFileSync(join(root, 'src/assets/editions', appName, 'icon.png'), to);
}

function write(file, text) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}

/** Replaces every occurrence, and says so when another version of Capacitor no longer has the place. */
function change(file, changes, isPattern = false) {
  let text = readFileSync(file, 'utf8');
  for (const [place, replacement] of Object.entries(changes)) {
    const changed = text.replaceAll(isPattern ? new RegExp(place, 'g') : place, () => replacement);
    if (changed === text) throw new Trouble(`${relative(root, file)} has no "${place}" to change.`);
    text = changed;
  }
  writeFileSync(file, text);
}
