import { toAllIgnoredTokens, toAllTokens } from '@nembra/asset-views';
import { AssetsDataSourceError, type TokensControllerState } from '@nembra/assets-controller';
import {
  buildEvmCaip19AssetId,
  type CaipAssetType,
  isEvmAccountType,
  resemblesAddress,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

export type TokenToAdd = { address: string; symbol: string; decimals: number; name?: string; image?: string };

const name = 'TokensController';

export class TokensController extends AssetShell<typeof name, TokensControllerState, Holdings> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (holdings: Holdings) => ({
      allTokens: toAllTokens(holdings),
      allIgnoredTokens: toAllIgnoredTokens(holdings),
    });
    super({ name, empty: { allTokens: {}, allIgnoredTokens: {} }, read: readHoldings, derive }, options);
  }

  addToken({ networkClientId, ...token }: TokenToAdd & { networkClientId: string }): Promise<void> {
    return this.addTokens([token], networkClientId);
  }

  /** Adds tokens to the selected account, even if their balances can't be read. */
  async addTokens(tokens: readonly TokenToAdd[], networkClientId: string): Promise<void> {
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const account = accounts.find(({ type }) => isEvmAccountType(type));
    if (!account) throw new Error('No EVM account is selected');
    const assetIds = this.#toAssetIds(
      tokens.map(({ address }) => address),
      networkClientId,
    );
    await Promise.all(
      tokens.map(async ({ symbol, name = symbol, decimals, image: iconUrl }, index) => {
        try {
          await this.messenger.call('AssetsController:addCustomAsset', account.id, assetIds[index]!, {
            symbol,
            name,
            decimals,
            iconUrl,
          });
        } catch (error) {
          if (!(error instanceof AssetsDataSourceError)) throw error;
        }
      }),
    );
  }

  async ignoreTokens(addresses: readonly string[], networkClientId: string): Promise<void> {
    for (const assetId of this.#toAssetIds(addresses, networkClientId))
      this.messenger.call('AssetsController:hideAsset', assetId);
  }

  #toAssetIds(addresses: readonly string[], networkClientId: string): CaipAssetType[] {
    const { chainId } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId).configuration;
    // Refuse the zero address: it means the chain's coin, whose name and decimals must not be changed.
    if (!addresses.every((address) => resemblesAddress(address) && address !== ZERO_ADDRESS))
      throw new Error('Not the address of a token');
    return addresses.map((address) => buildEvmCaip19AssetId(address, chainId));
  }
}
