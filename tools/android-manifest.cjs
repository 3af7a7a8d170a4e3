const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withDangerousMod,
  withGradleProperties,
  withMainActivity,
} = require('expo/config-plugins');

const EXCLUDED = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `    <exclude domain="${domain}" path="." />`)
  .join('\n');

const NOTHING_LEAVES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
  <cloud-backup>
${EXCLUDED}
  </cloud-backup>
  <device-transfer>
${EXCLUDED}
  </device-transfer>
</data-extraction-rules>
`;

/** What the native project needs and the app's configuration has no words for. */
module.exports = (config) =>
  [withApplicationAttributes, withOldLocation, withExtractionRules, withEachLinkOnce, withRoomToBuild].reduce(
    (changed, change) => change(changed),
    config,
  );

/**
 * Up to Android 11 an app that looks for Bluetooth devices needs the location. The library behind the Ledgers asks for it on
 * every phone, and under this name: the entry takes the place of that one.
 */
function withOldLocation(config) {
  return withAndroidManifest(config, (mod) => {
    const { manifest } = mod.modResults;
    const names = ['android.permission.ACCESS_COARSE_LOCATION', 'android.permission.ACCESS_FINE_LOCATION'];
    const isOther = ({ $ }) => !names.includes($['android:name']);
    manifest['uses-permission'] = (manifest['uses-permission'] ?? []).filter(isOther);
    manifest['uses-permission-sdk-23'] = names.map((name) => ({
      $: { 'android:name': name, 'android:maxSdkVersion': '30', 'tools:node': 'replace' },
    }));
    return mod;
  });
}

function withApplicationAttributes(config) {
  return withAndroidManifest(config, (mod) => {
    Object.assign(AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults).$, {
      // Since Android 12 `allowBackup` does not keep the vault from being copied to another phone.
      'android:dataExtractionRules': '@xml/data_extraction_rules',
      // All of the app's languages run from left to right: a phone set to Arabic would mirror English screens.
      'android:supportsRtl': 'false',
    });
    return mod;
  });
}

function withExtractionRules(config) {
  return withDangerousMod(config, [
    'android',
    (mod) => {
      const folder = join(mod.modRequest.platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, 'data_extraction_rules.xml'), NOTHING_LEAVES);
      return mod;
    },
  ]);
}

/**
 * An app that a link or a notification has started gets it again each time Android brings it back: the payment that was
 * made yesterday would be asked for once more. It comes back with its saved state where only its process has ended, and
 * from the list of recent apps where nothing was left of it. A link that brings it back comes right after that, when React
 * Native does not listen yet: the script finds it where it looks for the link that has opened the window.
 */
function withEachLinkOnce(config) {
  const create = 'override fun onCreate(savedInstanceState: Bundle?) {';
  const start = 'super.onCreate(null)';
  const keep = `override fun onNewIntent(intent: android.content.Intent) {
    if (reactHost?.currentReactContext?.currentActivity != this) setIntent(intent)
    super.onNewIntent(intent)
  }

  `;
  const forget = `val isFromHistory = intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY
    if (savedInstanceState != null || isFromHistory != 0) intent = android.content.Intent()
    `;
  return withMainActivity(config, (mod) => {
    const { contents } = mod.modResults;
    // The native project may be written over an earlier one.
    if (contents.includes(forget)) return mod;
    if (!contents.includes(create) || !contents.includes(start)) {
      throw new Error('The main activity has no place where it starts');
    }
    mod.modResults.contents = contents.replace(create, keep + create).replace(start, forget + start);
    return mod;
  });
}

/** With Expo's own limits the check of a release, which reads some fifty native modules, runs out of memory. */
function withRoomToBuild(config) {
  const property = { type: 'property', key: 'org.gradle.jvmargs', value: '-Xmx4096m -XX:MaxMetaspaceSize=1536m' };
  return withGradleProperties(config, (mod) => {
    mod.modResults = [...mod.modResults.filter(({ key }) => key !== property.key), property];
    return mod;
  });
}
