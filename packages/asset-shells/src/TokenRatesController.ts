import { toMarketData } from '@nembra/asset-views';
import type { TokenRatesControllerState } from '@nembra/assets-controller';
import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import { AssetShell, type Rates, readRates, type ShellOptions } from './AssetShell';

const name = 'TokenRatesController';

export class TokenRatesController extends AssetShell<typeof name, TokenRatesControllerState, Rates> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (rates: Rates) => ({ marketData: toMarketData(rates) });
    super({ name, empty: { marketData: {} }, read: readRates, derive }, options);
    options.messenger.subscribe('NetworkController:stateChange', () => this.follow());
  }

  /** Updates the prices of the selected accounts' assets on these networks. */
  async updateExchangeRates(networks: readonly { chainId: Hex }[]): Promise<void> {
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const chainIds = networks.map(({ chainId }) => toEvmCaipChainId(chainId));
    await this.messenger.call('AssetsController:getAssets', accounts, {
      chainIds,
      dataTypes: ['price'],
      forceUpdate: true,
    });
  }
}
