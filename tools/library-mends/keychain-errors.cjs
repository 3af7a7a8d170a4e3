/**
 * An error of Android's keystore may have no message. The library expects one, and would crash the app at each start
 * that reads a secret.
 */
module.exports = {
  file: 'react-native-keychain/android/src/main/java/com/oblador/keychain/KeychainModule.kt',
  isMended: (source) => source.includes('e.message.orEmpty()') && !source.includes('e.message!!'),
  mend: (source) => source.replaceAll('e.message!!', 'e.message.orEmpty()'),
};
