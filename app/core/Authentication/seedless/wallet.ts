import { createMnemonic, type MnemonicBytes } from '@nembra/keyring-controller';
import {
  type FetchedSecret,
  isUnreachableError,
  PasswordSyncError,
  SecretType,
  SeedlessOnboardingControllerErrorMessage,
  SeedlessOnboardingError,
} from '@nembra/seedless-onboarding-controller';
import { isToprfError, ToprfError } from '@nembra/toprf-secure-backup';
import { setIsConnectionRemoved } from '~/actions/user';
import { noteAccountSearch } from '~/core/AccountDiscovery';
import { accountTreeInitService } from '~/core/AccountTreeInitService';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { crypto } from '~/platform/crypto';
import { flushPersistence, replaceUnreadState } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import {
  SeedlessOnboardingControllerError,
  SeedlessOnboardingControllerErrorType,
} from '../SeedlessOnboardingControllerError';
import type { LockOptions } from '../types';
import { messageOf } from '../unlockErrors';
import { importFetchedSecrets } from './secrets';
import {
  changeKeyringPassword,
  lockVaults,
  openKeyringsWithKeptKey,
  reportCleanUp,
  syncKeyringEncryptionKey,
} from './vaults';

const MOST_PASSWORD_CHANGES = 20;

export async function createAndBackupSeedPhrase(password: string): Promise<void> {
  const { SeedlessOnboardingController } = Engine.context;
  const mnemonic = createMnemonic(crypto.randomBytes);
  try {
    // The backup comes first: a phrase that was never backed up must not become the user's wallet. Its keyring has no
    // id yet.
    await SeedlessOnboardingController.createToprfKeyAndBackupSeedPhrase(password, mnemonic, '');
  } catch (error) {
    // An earlier attempt made this backup and its answer was lost: the backed-up phrase is the wallet.
    if (hasKeyAlready(error)) return rehydrateSeedPhrase(password);
    throw error;
  }
  await Engine.resetState();
  await makeKeyrings(password, mnemonic);
}

export async function rehydrateSeedPhrase(password: string): Promise<void> {
  const [primary, ...others] = await Engine.context.SeedlessOnboardingController.fetchAllSecretData(password);
  if (!primary) throw new Error('No root SRP found');
  await makeKeyrings(password, primary.data);
  await accountTreeInitService.clearState();
  await importOthers(others);
}

/** Restores the wallet from the backup when the password cannot open its keyrings, and shows the user a notice. */
export async function rebuildWallet(password: string): Promise<void> {
  try {
    await rehydrateSeedPhrase(password);
  } catch (error) {
    // An unlocked backup vault would also accept the old password.
    await lockVaults().catch(reportCleanUp);
    throw error;
  }
  // The backup has the phrase, but does not say which of its accounts were on this phone.
  const [primary] = Engine.context.KeyringController.state.keyrings;
  if (primary) noteAccountSearch(primary.metadata.id);
  ReduxService.store.dispatch(setIsConnectionRemoved(true));
}

export async function syncPasswordAndUnlockWallet(
  globalPassword: string,
  service: { lockApp(options: LockOptions): Promise<void>; resetPassword(): Promise<void> },
): Promise<void> {
  const { KeyringController, SeedlessOnboardingController } = Engine.context;
  // This check comes first: later a password that was just replaced looks like any wrong one.
  const opensKeyrings = await KeyringController.verifyPassword(globalPassword).then(
    () => true,
    () => false,
  );
  try {
    await SeedlessOnboardingController.submitGlobalPassword({
      globalPassword,
      maxKeyChainLength: MOST_PASSWORD_CHANGES,
    });
  } catch (error) {
    const message = messageOf(error);
    AppLogger.log(`error while submitting global password: ${message}`);
    const { IncorrectPassword, MaxKeyChainLengthExceeded } = SeedlessOnboardingControllerErrorMessage;
    if (message === IncorrectPassword) {
      if (!opensKeyrings) throw error;
      throw new SeedlessOnboardingControllerError(SeedlessOnboardingControllerErrorType.PasswordRecentlyUpdated);
    }
    // The password is right, but the vault that it would bring up to date is damaged. A request that failed on the way
    // there proves no damage, and the backup lacks some of this phone's accounts.
    const isRequestError = (cause: unknown) => cause instanceof ToprfError || cause instanceof SeedlessOnboardingError;
    const isVaultDamaged = error instanceof PasswordSyncError && !isRequestError(error.cause);
    if (message !== MaxKeyChainLengthExceeded && !isVaultDamaged) {
      if (!isUnreachableError(error)) AppLogger.error(error, 'Error in syncPasswordAndUnlockWallet');
      throw error;
    }
    await SeedlessOnboardingController.refreshAuthTokens().catch((failure) =>
      AppLogger.error(
        failure,
        'Failed to refresh auth tokens during MaxKeyChainLength recovery, attempting rehydration anyway',
      ),
    );
    await rebuildWallet(globalPassword);
    await service.resetPassword();
    return;
  }
  try {
    if (await openKeyringsWithKeptKey()) {
      await SeedlessOnboardingController.syncLatestGlobalPassword({ globalPassword });
      await flushPersistence('SeedlessOnboardingController');
      await changeKeyringPassword(globalPassword);
    } else {
      await rebuildWallet(globalPassword);
    }
  } catch (error) {
    await service.lockApp({ locked: true, reset: false });
    throw error;
  }
  await service.resetPassword();
}

async function makeKeyrings(password: string, mnemonic: MnemonicBytes): Promise<void> {
  const { MultichainAccountService, SeedlessOnboardingController } = Engine.context;
  // An older backup vault beside these keyrings would keep their password from opening them.
  await replaceUnreadState('SeedlessOnboardingController');
  // The new backup vault is written first: an unlock can restore missing keyrings, but opens none beside an old backup
  // vault.
  await flushPersistence('SeedlessOnboardingController');
  const request = { type: 'restore', password, mnemonic } as const;
  const { entropySource: keyringId } = await MultichainAccountService.createMultichainAccountWallet(request);
  SeedlessOnboardingController.updateBackupMetadataState({ keyringId, data: mnemonic, type: SecretType.Mnemonic });
  // The keys must be on disk before success is reported.
  await flushPersistence('KeyringController');
  await syncKeyringEncryptionKey();
}

/** The wallet also opens without one of these secrets; the account list tries the import again. */
async function importOthers(secrets: FetchedSecret[]): Promise<void> {
  const failures = await importFetchedSecrets(secrets);
  if (failures.length > 0) AppLogger.log(`${failures.length} backed-up secrets are not in the wallet yet`);
}

function hasKeyAlready(error: unknown): boolean {
  return error instanceof Error && (isToprfError(error, 'outdated') || hasKeyAlready(error.cause));
}
