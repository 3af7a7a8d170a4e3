import { Engine } from '~/core/Engine';

export async function selectNewAccount(): Promise<void> {
  const { AccountTreeController, KeyringController, MultichainAccountService } = Engine.context;
  await MultichainAccountService.init();
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.at(-1)!.id);
}
