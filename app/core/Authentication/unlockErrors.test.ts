import { KeyringControllerError } from '@nembra/keyring-controller';
import { EncryptorError } from '@nembra/vault-encryptor';
import { expect, it } from 'vitest';
import { getUnlockWalletErrorType, isAndroidKeychainBiometricLockout } from './unlockErrors';

it.each([
  { error: new EncryptorError('Reworded', 'wrong-password'), type: 'INVALID_PASSWORD' },
  { error: new EncryptorError('Reworded', 'invalid-vault'), type: 'VAULT_CORRUPTION' },
  { error: new EncryptorError('Reworded', 'invalid-json'), type: 'VAULT_CORRUPTION' },
  { error: new KeyringControllerError('Reworded', 'no-vault'), type: 'VAULT_CORRUPTION' },
  { error: new KeyringControllerError('Reworded', 'locked'), type: 'UNRECOGNIZED_ERROR' },
  { error: new Error('error in DoCipher, status: 2'), type: 'INVALID_PASSWORD' },
  { error: new Error('Passcode not set.'), type: 'PASSWORD_NOT_SET' },
])('classifies $error.code "$error.message" as $type', ({ error, type }) => {
  expect(getUnlockWalletErrorType(error)).toBe(type);
});

it.each([
  { message: 'Too many attempts, code: 7', isLockout: true },
  { message: 'code: 7, msg: Too many attempts', isLockout: true },
  { message: 'code: 70', isLockout: false },
])('recognises "$message" as a fingerprint lockout: $isLockout', ({ message, isLockout }) => {
  expect(isAndroidKeychainBiometricLockout(new Error(message))).toBe(isLockout);
});
