import { type HdKeyring, KeyringControllerError, KeyringTypes, type SimpleKeyring } from '@nembra/keyring-controller';
import { EncAccountDataType, type FetchedSecret, SecretType } from '@nembra/seedless-onboarding-controller';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { discoverAccounts } from '~/core/AccountDiscovery';
import { EngineHolder } from '~/core/Engine/holder';
import { removeRecoveryPhrase, undoImport } from '~/core/Wallets';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { mnemonicPhraseToBytes, uint8ArrayToMnemonic } from '~/util/mnemonic';
import { importPrivateKey } from './importPrivateKey';
import { isSocialLogin } from './vaults';

export async function syncSeedPhrases(): Promise<void> {
  if (!isSocialLogin()) return;
  const { SeedlessOnboardingController } = EngineHolder.context;
  const [primary, ...others] = await SeedlessOnboardingController.fetchAllSecretData();
  if (!primary) throw new Error('No root SRP found');
  const missing = others.filter(({ data, type }) => !SeedlessOnboardingController.getSecretDataBackupState(data, type));
  const failures = [...(await importFetchedSecrets(missing)), ...(await backUpForgottenSecrets())];
  if (failures.length > 0) throw failures[0];
}

/** Imports secrets from the backup into the vault one by one, and returns the failures. */
export async function importFetchedSecrets(secrets: readonly FetchedSecret[]): Promise<unknown[]> {
  const failures: unknown[] = [];
  // One after the other, so that each import sees what the earlier ones added.
  for (const secret of secrets) {
    try {
      await importFetchedSecret(secret);
    } catch (error) {
      AppLogger.error(error, 'Seedless - syncSeedPhrases error');
      failures.push(error);
    }
  }
  return failures;
}

async function importFetchedSecret({ data, type }: FetchedSecret): Promise<void> {
  const { SeedlessOnboardingController } = EngineHolder.context;
  // The app may have been killed after the import and before it was recorded.
  const present = await findKeyringWith(data);
  if (present) {
    SeedlessOnboardingController.updateBackupMetadataState({ keyringId: present, data, type });
  } else if (type === SecretType.PrivateKey) {
    const isImported = await importPrivateKey(bytesToHex(data), {}).catch((error) => {
      // The key's account already belongs to a phrase of this wallet.
      if (!(error instanceof KeyringControllerError && error.code === 'duplicate-account')) throw error;
      SeedlessOnboardingController.updateBackupMetadataState({ data, type });
      return true;
    });
    if (!isImported) throw new Error('A backed-up key was not imported: the password is outdated');
  } else if (type === SecretType.Mnemonic) {
    discoverLater(await importSeedlessMnemonicToVault(uint8ArrayToMnemonic(data)));
  } else {
    AppLogger.error(new Error('SeedlessOnboardingController: Unknown secret type'), { extras: { type } });
  }
}

export async function importSeedlessMnemonicToVault(phrase: string): Promise<string> {
  if (!isSocialLogin()) throw new Error('Not in seedless onboarding flow');
  const { KeyringController, MultichainAccountService, SeedlessOnboardingController } = EngineHolder.context;
  const mnemonic = mnemonicPhraseToBytes(phrase);
  const { entropySource } = await MultichainAccountService.createMultichainAccountWallet({
    type: 'import',
    mnemonic,
    // The key may have been backed up before its phrase.
    mayCoverImportedKeys: true,
  });
  try {
    await KeyringController.withKeyringV2Unsafe({ id: entropySource }, ({ keyring }) => keyring.getAccounts());
    await flushPersistence('KeyringController');
    SeedlessOnboardingController.updateBackupMetadataState({
      keyringId: entropySource,
      data: mnemonic,
      type: SecretType.Mnemonic,
    });
  } catch (error) {
    await undoImport(() => removeRecoveryPhrase(entropySource));
    throw error;
  }
  return entropySource;
}

function discoverLater(entropySource: string): void {
  discoverAccounts(entropySource).catch((error) =>
    AppLogger.error(error, 'The accounts of a backed-up recovery phrase could not be searched'),
  );
}

/** The secret of each keyring that has its own, the primary phrase first. */
async function listSecrets(): Promise<{ keyringId: string; data: Uint8Array; type: SecretType }[]> {
  const { KeyringController } = EngineHolder.context;
  const secrets = KeyringController.state.keyrings.map(async ({ type, accounts, metadata: { id } }) => {
    if (type === KeyringTypes.hd) {
      const read = async ({ keyring }: { keyring: unknown }) => (keyring as HdKeyring).mnemonic;
      const data = await KeyringController.withKeyringUnsafe({ id }, read);
      return [{ keyringId: id, data, type: SecretType.Mnemonic }];
    }
    if (type !== KeyringTypes.simple) return [];
    return Promise.all(
      accounts.map(async (address) => {
        const read = ({ keyring }: { keyring: unknown }) => (keyring as SimpleKeyring).exportAccount(address);
        const data = hexToBytes(await KeyringController.withKeyringUnsafe({ id }, read));
        return { keyringId: address, data, type: SecretType.PrivateKey };
      }),
    );
  });
  return (await Promise.all(secrets)).flat();
}

async function findKeyringWith(data: Uint8Array): Promise<string | undefined> {
  const hex = bytesToHex(data);
  return (await listSecrets()).find((secret) => bytesToHex(secret.data) === hex)?.keyringId;
}

/** If the app is killed between an import and its backup, the secret exists only on this phone. */
async function backUpForgottenSecrets(): Promise<unknown[]> {
  const { SeedlessOnboardingController } = EngineHolder.context;
  const failures: unknown[] = [];
  const [, ...secrets] = await listSecrets();
  for (const { keyringId, data, type } of secrets) {
    if (SeedlessOnboardingController.getSecretDataBackupState(data, type)) continue;
    const { ImportedPrivateKey, ImportedSrp } = EncAccountDataType;
    const dataType = type === SecretType.PrivateKey ? ImportedPrivateKey : ImportedSrp;
    await SeedlessOnboardingController.addNewSecretData(data, dataType, { keyringId }).catch((error) => {
      AppLogger.error(error, 'A secret of this phone could not be backed up');
      failures.push(error);
    });
  }
  return failures;
}
