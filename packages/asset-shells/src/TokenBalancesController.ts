import { toTokenBalances } from '@nembra/asset-views';
import type { TokenBalancesControllerState } from '@nembra/assets-controller';
import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

const name = 'TokenBalancesController';

export class TokenBalancesController extends AssetShell<typeof name, TokenBalancesControllerState, Holdings> {
  readonly #queryMultipleAccounts: () => boolean;

  constructor(options: ShellOptions<typeof name> & { queryMultipleAccounts(): boolean }) {
    const derive = (holdings: Holdings) => ({ tokenBalances: toTokenBalances(holdings) });
    super({ name, empty: { tokenBalances: {} }, read: readHoldings, derive }, options);
    this.#queryMultipleAccounts = options.queryMultipleAccounts;
  }

  /** Updates the balances on the given chains, or on all enabled ones. */
  async updateBalances({ chainIds }: { chainIds?: readonly Hex[] } = {}): Promise<void> {
    const accounts = this.#queryMultipleAccounts()
      ? this.messenger.call('AccountsController:listAccounts')
      : this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    await this.messenger.call('AssetsController:getAssets', accounts, {
      chainIds: chainIds?.map(toEvmCaipChainId),
      dataTypes: ['balance', 'metadata'],
      forceUpdate: true,
    });
  }
}
