import { toAccountsByChainId } from '@nembra/asset-views';
import type { AccountTrackerControllerState } from '@nembra/assets-controller';
import { toEvmCaipChainId } from '@nembra/primitives';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

const name = 'AccountTrackerController';

export class AccountTrackerController extends AssetShell<typeof name, AccountTrackerControllerState, Holdings> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (holdings: Holdings) => ({ accountsByChainId: toAccountsByChainId(holdings) });
    super({ name, empty: { accountsByChainId: {} }, read: readHoldings, derive }, options);
  }

  /** Reads the balances of the selected accounts on these networks. */
  async refresh(networkClientIds: readonly string[]): Promise<void> {
    const chainIds = networkClientIds.map((id) =>
      toEvmCaipChainId(this.messenger.call('NetworkController:getNetworkClientById', id).configuration.chainId),
    );
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    await this.messenger.call('AssetsController:getAssets', accounts, {
      chainIds,
      dataTypes: ['balance'],
      forceUpdate: true,
    });
  }
}
