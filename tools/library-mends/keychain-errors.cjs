/**
 * Android's keystore may fail with an error that has no text. The library counts on one and would end the app over it, at
 * each start that reads a secret.
 */
module.exports = {
  file: 'react-native-keychain/android/src/main/java/com/oblador/keychain/KeychainModule.kt',
  isMended: (source) => source.includes('e.message.orEmpty()') && !source.includes('e.message!!'),
  mend: (source) => source.replaceAll('e.message!!', 'e.message.orEmpty()'),
};
