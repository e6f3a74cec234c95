// What the app needs in its Android and iOS projects, over what Capacitor puts there.
// `begin` is for a new project; `update` leaves alone what has been changed by hand.
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { root, Trouble } from './workspace.mjs';

/**
 * What the app asks a member for, and the sentence that says why. Apple's store also wants one for what the plug-ins could
 * ask and the app never does.
 */
const permissions = [
  {
    why: 'Take photos and videos for your cards, messages and profile.',
    android: ['CAMERA'],
    without: 'camera',
    ios: ['NSCameraUsageDescription'],
  },
  {
    why: 'Choose photos for your cards, messages and profile.',
    ios: ['NSPhotoLibraryUsageDescription', 'NSPhotoLibraryAddUsageDescription'],
  },
  {
    why: 'Record voice messages, and videos with their sound.',
    android: ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'],
    without: 'microphone',
    ios: ['NSMicrophoneUsageDescription'],
  },
  {
    why: 'Find your home location, so that you need not type it.',
    android: ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
    without: 'location',
    ios: ['NSLocationWhenInUseUsageDescription', 'NSLocationAlwaysAndWhenInUseUsageDescription'],
  },
  { why: 'Hear of replies, messages and invitations.', android: ['POST_NOTIFICATIONS'] },
];

export function android(folder) {
  const app = join(folder, 'app');
  const manifest = join(app, 'src/main/AndroidManifest.xml');
  const gradle = join(app, 'build.gradle');
  const resources = join(app, 'src/main/res');
  const permission = name => `    <uses-permission android:name="android.permission.${name}" />\n`;
  // Otherwise the store hides the app from devices that lack it.
  const optional = name => `    <uses-feature android:name="android.hardware.${name}" android:required="false" />\n`;

  return {
    begin(config) {
      change(manifest, {
        '<manifest ': '<manifest xmlns:tools="http://schemas.android.com/tools" ',
        '</manifest>': `    <!-- The event log needs no advertising id. -->
    <uses-permission android:name="com.google.android.gms.permission.AD_ID" tools:node="remove" />
</manifest>`,
      });
      // One large picture for all screens; the system makes it smaller.
      for (const name of readdirSync(resources)) {
        if (name.startsWith('mipmap-') && !name.includes('anydpi')) rmSync(join(resources, name), { recursive: true });
        if (name.startsWith('drawable')) rmSync(join(resources, name, 'splash.png'), { force: true });
      }
      for (const name of ['ic_launcher', 'ic_launcher_round', 'ic_launcher_foreground'])
        copyPicture(config, 'icon.png', join(resources, `mipmap-xxxhdpi/${name}.png`));
      // Launchers cut a circle out of the icon: with this edge around it, it holds the whole mark.
      for (const name of ['ic_launcher', 'ic_launcher_round'])
        change(join(resources, `mipmap-anydpi-v26/${name}.xml`), {
          '<foreground android:drawable="@mipmap/ic_launcher_foreground"/>':
            '<foreground><inset android:drawable="@mipmap/ic_launcher_foreground" android:inset="12%"/></foreground>',
        });
      change(join(resources, 'values/ic_launcher_background.xml'), { '#FFFFFF': config.accent.light });
      write(join(resources, 'drawable/splash.xml'), launchGround('#EDF2F3'));
      write(join(resources, 'drawable-night/splash.xml'), launchGround('#0B1417'));
    },
    update(config, isPlain) {
      for (const { why, android, without } of permissions) {
        if (android) keep(manifest, '</manifest>', `    <!-- ${why} -->\n${android.map(permission).join('')}`);
        if (without) keep(manifest, '</manifest>', optional(without));
      }
      copyPicture(config, 'push-icon.png', join(resources, 'drawable-xxxhdpi/push_icon.png'));
      keep(manifest, '    </application>', pushIcon);
      keep(manifest, '</manifest>', permission('ACCESS_LOCAL_NETWORK'), isPlain);
      const activity = readdirSync(join(app, 'src/main/java'), { recursive: true }).find(name =>
        /MainActivity/.test(name),
      );
      keep(join(app, 'src/main/java', activity), /}\s*$/, askForLocalNetwork, isPlain);
      keepId(gradle, /applicationId "(.*)"/, config);
      keepVersion(gradle, config, /(versionCode )(\d+)/, /(versionName ")[^"]*/);
    },
  };
}

/** Android shows its shape alone; without one, push messages carry a white square. */
const pushIcon = `        <meta-data
            android:name="com.google.firebase.messaging.default_notification_icon"
            android:resource="@drawable/push_icon" />
`;

const launchGround = colour => `<?xml version="1.0" encoding="utf-8"?>
<shape xmlns:android="http://schemas.android.com/apk/res/android">
    <solid android:color="${colour}" />
</shape>
`;

/** The page can't reach its server before, so it begins anew. */
const askForLocalNetwork = `
    private static final int LOCAL_NETWORK = 1;

    /** From Android 17 on, a server in the local network needs the member's leave. */
    @Override
    protected void onPostCreate(Bundle savedInstanceState) {
        super.onPostCreate(savedInstanceState);
        String permission = "android.permission.ACCESS_LOCAL_NETWORK";
        if (android.os.Build.VERSION.SDK_INT >= 37 && checkSelfPermission(permission) != 0) {
            requestPermissions(new String[] { permission }, LOCAL_NETWORK);
        }
    }

    @Override
    public void onRequestPermissionsResult(int request, String[] permissions, int[] results) {
        super.onRequestPermissionsResult(request, permissions, results);
        if (request == LOCAL_NETWORK && results.length > 0 && results[0] == 0) bridge.reload();
    }
`;

export function ios(folder) {
  const app = join(folder, 'App/App');
  const facts = join(app, 'Info.plist');
  const project = join(folder, 'App/App.xcodeproj/project.pbxproj');
  const end = '</dict>\n</plist>';
  const fact = (name, value) => `\t<key>${name}</key>\n\t${value}\n`;

  return {
    begin(config) {
      change(project, {
        'CODE_SIGN_STYLE = Automatic;':
          'CODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\t\t\t\tCODE_SIGN_STYLE = Automatic;',
      });
      write(join(app, 'App.entitlements'), entitlements);
      keep(join(app, 'AppDelegate.swift'), /}\s*$/, pushHandlers);
      copyPicture(config, 'icon.png', join(app, 'Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png'));
      change(join(app, 'Base.lproj/LaunchScreen.storyboard'), { ' image="Splash"': '' });
    },
    update(config, isPlain) {
      for (const { why, ios = [] } of permissions)
        for (const name of ios) keep(facts, end, fact(name, `<string>${why}</string>`));
      // The app encrypts by https alone, which nobody has to declare.
      keep(facts, end, fact('ITSAppUsesNonExemptEncryption', '<false/>'));
      const reason = '<string>Reach the server of your community.</string>';
      keep(facts, end, fact('NSLocalNetworkUsageDescription', reason), isPlain);
      const plain = '<dict>\n\t\t<key>NSAllowsLocalNetworking</key>\n\t\t<true/>\n\t</dict>';
      keep(facts, end, fact('NSAppTransportSecurity', plain), isPlain);
      if (existsSync(join(app, pushSettings))) nameInProject(project);
      keepId(project, /PRODUCT_BUNDLE_IDENTIFIER = (.*);/, config);
      keepVersion(project, config, /(CURRENT_PROJECT_VERSION = )(\d+)/, /(MARKETING_VERSION = )[^;]*/);
    },
  };
}

const pushSettings = 'GoogleService-Info.plist';

/** Only files that the project names get into the app. This one goes wherever the pictures go. */
function nameInProject(project) {
  const text = readFileSync(project, 'utf8');
  if (text.includes(pushSettings)) return;
  const lines = text.split('\n').flatMap(line => {
    if (!line.includes('/* Assets.xcassets')) return line;
    const twin = line
      .replaceAll('Assets.xcassets', pushSettings)
      .replace('folder.assetcatalog', 'text.plist.xml')
      // Every entry has a number of its own.
      .replaceAll(/\b504EC30(?=[EF]1FED)/g, '504EC31');
    return [line, twin];
  });
  writeFileSync(project, lines.join('\n'));
}

const entitlements = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
\t<key>aps-environment</key>
\t<string>development</string>
</dict>
</plist>
`;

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

function copyPicture({ appName }, name, to) {
  mkdirSync(dirname(to), { recursive: true });
  copyFileSync(join(root, 'src/assets/editions', appName, name), to);
}

function write(file, text) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}

/** Replaces every occurrence, and says so when another version of Capacitor no longer has the place. */
function change(file, changes) {
  let text = readFileSync(file, 'utf8');
  for (const [place, replacement] of Object.entries(changes)) {
    if (!text.includes(place)) throw new Trouble(`${relative(root, file)} has no "${place}" to change.`);
    text = text.replaceAll(place, () => replacement);
  }
  writeFileSync(file, text);
}

/** Puts a text before a place unless it is there, or takes it away. */
function keep(file, place, text, isWanted = true) {
  const former = readFileSync(file, 'utf8');
  if (former.includes(text) === isWanted) return;
  const changed = isWanted ? former.replace(place, end => text + end) : former.replace(text, '');
  if (changed === former) throw new Trouble(`${relative(root, file)} has no place for:\n${text}`);
  writeFileSync(file, changed);
}

/** An app that a store knows would be another one with another id. */
function keepId(file, pattern, { appId }) {
  const [, present] = pattern.exec(readFileSync(file, 'utf8')) ?? [];
  if (present !== appId)
    console.log(`The app stays ${present}, as ${relative(root, file)} has it; its edition would call it ${appId}.`);
}

/** Stores take each number once: whoever has counted on by hand stays ahead. */
function keepVersion(file, { releaseVersion }, number, name) {
  const next = releaseVersion.split('.').reduce((sum, part) => sum * 100 + Number(part), 0);
  const text = readFileSync(file, 'utf8');
  if (Number(number.exec(text)?.[2]) >= next) return;
  const all = pattern => new RegExp(pattern, 'g');
  writeFileSync(file, text.replace(all(number), `$1${next}`).replace(all(name), `$1${releaseVersion}`));
}
