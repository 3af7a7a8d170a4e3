/*
 * Offers native balances by chain and account as a view derived from the holdings that
 * `readHoldings` supplies. The two methods write no state here: `syncBalanceWithAddresses` asks
 * the network's provider and returns the answers, while `refresh` has `AssetsController` read the
 * balances again.
 */
import { toAccountsByChainId } from '@nembra/asset-views';
import type { AccountTrackerControllerState } from '@nembra/assets-controller';
import { type Hex, isHex, toEvmCaipChainId } from '@nembra/primitives';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

const name = 'AccountTrackerController';

export class AccountTrackerController extends AssetShell<typeof name, AccountTrackerControllerState, Holdings> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (holdings: Holdings) => ({ accountsByChainId: toAccountsByChainId(holdings) });
    super({ name, empty: { accountsByChainId: {} }, read: readHoldings, derive }, options);
  }

  /** Reads the native balances of any addresses on the selected network, also of foreign ones. */
  async syncBalanceWithAddresses(addresses: readonly string[]): Promise<Record<string, { balance: Hex }>> {
    const { selectedNetworkClientId } = this.messenger.call('NetworkController:getState');
    const { provider } = this.messenger.call('NetworkController:getNetworkClientById', selectedNetworkClientId);
    // One failed address must not fail the others. The answers keep the order of `addresses`, so
    // `place` leads back to the address.
    const answers = await Promise.allSettled(
      addresses.map((address) => provider.request<unknown>({ method: 'eth_getBalance', params: [address, 'latest'] })),
    );
    return Object.fromEntries(
      answers.flatMap(({ status, ...answer }, place) => {
        const balance = status === 'fulfilled' ? (answer as PromiseFulfilledResult<unknown>).value : undefined;
        // Leaves out an address whose request failed or whose answer is no usable hex number, so
        // that a failure isn't mistaken for a zero balance. If the second of three requests fails,
        // the result has two entries.
        return isHex(balance) && balance !== '0x' ? [[addresses[place]!, { balance }]] : [];
      }),
    );
  }

  /** Reads the balances of the selected accounts on these networks. */
  async refresh(networkClientIds: readonly string[]): Promise<void> {
    // The clients give hex chain ids, but `getAssets` is called with CAIP ids.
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
