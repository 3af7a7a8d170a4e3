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

/** Changes to the native project that the app's configuration cannot express. */
module.exports = (config) =>
  [withApplicationAttributes, withOldLocation, withExtractionRules, withEachLinkOnce, withRoomToBuild].reduce(
    (changed, change) => change(changed),
    config,
  );

/**
 * Up to Android 11, an app needs the location permission to find Bluetooth devices. The library for Ledgers requests
 * it on every phone. This entry has the same name, so it replaces the library's.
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
      // Since Android 12, `allowBackup` does not prevent copying the vault to another phone.
      'android:dataExtractionRules': '@xml/data_extraction_rules',
      // All of the app's languages are written from left to right. A phone set to Arabic would mirror the English
      // screens.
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
 * When Android restores an app that a link or a notification had started, it delivers the link again, and yesterday's
 * payment would be requested once more. So the link is dropped if the app is restored with its saved state or from
 * the list of recent apps. A new link that restores the app arrives before React Native listens. It is stored as the
 * link that opened the window, where the script looks for it.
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
    // The project may be generated over an earlier one, which has the change already.
    if (contents.includes(forget)) return mod;
    if (!contents.includes(create) || !contents.includes(start)) {
      throw new Error('The main activity has no place where it starts');
    }
    mod.modResults.contents = contents.replace(create, keep + create).replace(start, forget + start);
    return mod;
  });
}

/**
 * Raises the memory limit: the check of a release reads some fifty native modules, and runs out of memory otherwise.
 */
function withRoomToBuild(config) {
  const property = { type: 'property', key: 'org.gradle.jvmargs', value: '-Xmx4096m -XX:MaxMetaspaceSize=1536m' };
  return withGradleProperties(config, (mod) => {
    mod.modResults = [...mod.modResults.filter(({ key }) => key !== property.key), property];
    return mod;
  });
}
