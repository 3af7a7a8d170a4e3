export {
  DUPLICATE_MNEMONIC_ERROR_MESSAGES,
  importNewSecretRecoveryPhrase,
  isDuplicateAccountError,
  isDuplicateMnemonicError,
} from './importNewSecretRecoveryPhrase';
export { refreshAccountActivity } from './refreshAccountActivity';
export { removeAccount, removeRecoveryPhrase } from './removal';
export { undoImport } from './undoImport';
