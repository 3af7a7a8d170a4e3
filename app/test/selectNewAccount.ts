import { generatePrivateKey } from 'viem/accounts';
import { Engine } from '~/core/Engine';

/**
 * Adds an account with a random key, and selects it. All tests of a page share their back ends, where the phrase's own
 * accounts may have money from other tests.
 */
export async function selectNewAccount(): Promise<void> {
  const { AccountsController, AccountTreeController, KeyringController } = Engine.context;
  const address = await KeyringController.importAccountWithStrategy('privateKey', [generatePrivateKey()]);
  const { id } = AccountsController.getAccountByAddress(address)!;
  AccountTreeController.setSelectedAccountGroup(AccountTreeController.getAccountContext(id)!.groupId);
}
