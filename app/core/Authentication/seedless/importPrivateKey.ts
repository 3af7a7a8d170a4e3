import { AccountImportStrategy } from '@nembra/keyring-controller';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { undoImport } from '~/core/Wallets';
import { flushPersistence } from '~/store/persistence';
import { getTraceTags, TraceName, TraceOperation, trace } from '~/util/trace';
import { addNewPrivateKeyBackup } from './addNewPrivateKeyBackup';
import { checkIsSeedlessPasswordOutdated } from './outdatedPassword';
import { isSocialLogin } from './vaults';

export type PrivateKeyImport = { shouldCreateSocialBackup?: boolean; shouldSelectAccount?: boolean };

export async function importPrivateKey(
  privateKey: string,
  { shouldCreateSocialBackup = false, shouldSelectAccount = false }: PrivateKeyImport,
): Promise<boolean> {
  if (await checkIsSeedlessPasswordOutdated({ skipCache: true, captureSentryError: true })) return false;
  const { KeyringController } = Engine.context;
  const tags = getTraceTags(ReduxService.store.getState());
  await trace({ name: TraceName.ImportEvmAccount, op: TraceOperation.ImportAccount, tags }, async () => {
    const key = privateKey.replace(/^0x/i, '');
    const address = await KeyringController.importAccountWithStrategy(AccountImportStrategy.privateKey, [key]);
    try {
      // The key must be on disk before success is reported: the user may then destroy their own copy.
      await flushPersistence('KeyringController');
      if (isSocialLogin()) await addNewPrivateKeyBackup(key, address, shouldCreateSocialBackup);
    } catch (error) {
      await undoImport(() => KeyringController.removeAccount(address));
      throw error;
    }
    if (shouldSelectAccount) Engine.setSelectedAddress(address);
  });
  return true;
}
