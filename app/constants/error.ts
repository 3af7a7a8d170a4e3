import { EncryptorErrorMessage } from '@nembra/vault-encryptor';
import { UNLOCK_WALLET_ERROR_MESSAGES } from './authentication';

export const AUTHENTICATION_STORE_PASSWORD_FAILED = 'The password could not be stored';
export const AUTHENTICATION_RESET_PASSWORD_FAILED = 'The stored password could not be deleted';
export const AUTHENTICATION_RESET_PASSWORD_FAILED_MESSAGE = 'Failed to delete the stored password:';
export const AUTHENTICATION_FAILED_WALLET_CREATION = 'The wallet could not be created';

export const VAULT_ERROR = EncryptorErrorMessage.InvalidVault;
export const VAULT_CREATION_ERROR = 'The vault could not be created again from its backup';
export const NO_VAULT_IN_BACKUP_ERROR = 'There is no vault in the backup';

export const WRONG_PASSWORD_ERROR = UNLOCK_WALLET_ERROR_MESSAGES.WRONG_PASSWORD;
export const WRONG_PASSWORD_ERROR_ANDROID = UNLOCK_WALLET_ERROR_MESSAGES.ANDROID_WRONG_PASSWORD;
export const WRONG_PASSWORD_ERROR_ANDROID_2 = UNLOCK_WALLET_ERROR_MESSAGES.ANDROID_WRONG_PASSWORD_2;
export const JSON_PARSE_ERROR_UNEXPECTED_TOKEN = EncryptorErrorMessage.InvalidJson;
export const PASSCODE_NOT_SET_ERROR = UNLOCK_WALLET_ERROR_MESSAGES.PASSCODE_NOT_SET;

export const UNRECOGNIZED_PASSWORD_STRENGTH = 'Unrecognized password strength.';

export const CONTACT_ALREADY_SAVED = 'contactAlreadySaved';
/** The recipient's address is a token contract. */
export const SYMBOL_ERROR = 'symbolError';
