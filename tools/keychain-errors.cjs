const { readFileSync, rmSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');

const MODULE = 'node_modules/react-native-keychain/android/src/main/java/com/oblador/keychain/KeychainModule.kt';

/**
 * Android's keystore may fail with an error that has no text. The library counts on one and would end the app over it, at
 * each start that reads a secret: its source is mended before it is built.
 */
module.exports = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      const path = join(mod.modRequest.projectRoot, MODULE);
      const source = readFileSync(path, 'utf8');
      const mended = source.replaceAll('e.message!!', 'e.message.orEmpty()');
      if (mended === source) return mod;
      // Another checkout may share the file.
      rmSync(path);
      writeFileSync(path, mended);
      return mod;
    },
  ]);
