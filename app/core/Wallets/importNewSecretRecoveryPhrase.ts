import { toMultichainAccountWalletId } from '@nembra/account-tree-controller';
import { EncAccountDataType } from '@nembra/seedless-onboarding-controller';
import { discoverAccounts } from '~/core/AccountDiscovery';
import { EngineHolder } from '~/core/Engine/holder';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { mnemonicPhraseToBytes } from '~/util/mnemonic';
import { refreshAccountActivity } from './refreshAccountActivity';
import { removeRecoveryPhrase } from './removal';
import { undoImport } from './undoImport';

export const DUPLICATE_MNEMONIC_ERROR_MESSAGES: readonly string[] = [
  'This mnemonic has already been imported.',
  'This Secret Recovery Phrase has already been imported.',
];

const DUPLICATE_ACCOUNT_ERROR_MESSAGE = 'KeyringController - The account you are trying to import is a duplicate';

export const isDuplicateMnemonicError = (error: unknown) =>
  error instanceof Error && DUPLICATE_MNEMONIC_ERROR_MESSAGES.includes(error.message);

export const isDuplicateAccountError = (error: unknown) =>
  error instanceof Error && error.message === DUPLICATE_ACCOUNT_ERROR_MESSAGE;

/**
 * Adds a recovery phrase as a further wallet, and returns the wallet's name. Resolves when it is on disk, and in the
 * social backup if there is one; after a failure nothing of it remains. The search for its used accounts then continues,
 * and reports how many it has added.
 */
export async function importNewSecretRecoveryPhrase(
  phrase: string,
  { shouldSelectAccount = true }: { shouldSelectAccount?: boolean } = {},
  onDiscovered?: (result: { discoveredAccountsCount: number }) => void,
): Promise<string> {
  const { MultichainAccountService, AccountTreeController, SeedlessOnboardingController } = EngineHolder.context;
  const mnemonic = mnemonicPhraseToBytes(phrase);
  const { entropySource } = await MultichainAccountService.createMultichainAccountWallet({
    type: 'import',
    mnemonic,
    // With a social backup, an imported key cannot be removed to make room for its phrase.
    mayCoverImportedKeys: Boolean(SeedlessOnboardingController.state.vault),
  });
  const walletId = toMultichainAccountWalletId(entropySource);
  try {
    await flushPersistence('KeyringController');
    if (SeedlessOnboardingController.state.vault) {
      const { ImportedSrp } = EncAccountDataType;
      await SeedlessOnboardingController.addNewSecretData(mnemonic, ImportedSrp, { keyringId: entropySource });
    }
    if (shouldSelectAccount) AccountTreeController.setSelectedAccountGroup(`${walletId}/0`);
  } catch (error) {
    await undoImport(() => removeRecoveryPhrase(entropySource));
    throw error;
  }
  discoverAccounts(entropySource)
    .then(
      (discoveredAccountsCount) => onDiscovered?.({ discoveredAccountsCount }),
      (error) => AppLogger.error(error, 'The accounts of an imported recovery phrase could not be searched'),
    )
    .finally(refreshAccountActivity);
  return AccountTreeController.state.accountTree.wallets[walletId]?.metadata.name ?? '';
}
