import type { CardFundingToken } from '@nembra/card-controller';
import { type CaipChainId, getHexEvmChainId, isSameAddress } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** The same token in two wallets has two keys. */
export const getAssetBalanceKey = ({ address, caipChainId, walletAddress }: CardFundingToken): string =>
  `${address.toLowerCase()}-${caipChainId}-${walletAddress.toLowerCase()}`;

/**
 * Returns the wallet's token with the highest value, except the one at `address`. Undefined if no token has a value.
 */
export function getHighestFiatToken<Token extends { address: string; tokenFiatAmount?: number }>(
  tokens: readonly Token[],
  address: string,
): Token | undefined {
  let best: Token | undefined;
  for (const token of tokens) {
    if (isSameAddress(token.address, address)) continue;
    if ((token.tokenFiatAmount ?? 0) > (best?.tokenFiatAmount ?? 0)) best = token;
  }
  return best;
}

/** Lists the card's tokens in the wallet, so that the user sees their balances. */
export async function ensureCardFundingTokensImported(
  tokens: readonly Partial<CardFundingToken>[],
  getNetworkClientId: (caipChainId: CaipChainId) => Promise<string>,
): Promise<void> {
  const { AssetsContractController, TokensController } = EngineHolder.context;
  const handled = new Set<string>();
  for (const { address, decimals, symbol, name, caipChainId } of tokens) {
    const chainId = caipChainId && getHexEvmChainId(caipChainId);
    if (!address || decimals === undefined || !symbol || !chainId) continue;
    const key = `${chainId}-${address.toLowerCase()}`;
    if (handled.has(key)) continue;
    handled.add(key);
    const listed = Object.values(TokensController.state.allTokens[chainId] ?? {}).flat();
    if (listed.some((token) => isSameAddress(token.address, address))) continue;
    try {
      const networkClientId = await getNetworkClientId(caipChainId);
      // With wrong decimals, the wallet could show a million times the balance.
      if ((await AssetsContractController.getERC20TokenDecimals(address, networkClientId)) !== decimals) {
        throw new Error('The token has other decimals than the card says');
      }
      await TokensController.addToken({ address, decimals, name: name || symbol, symbol, networkClientId });
    } catch (error) {
      AppLogger.error(error, {
        tags: { feature: 'card' },
        context: { name: 'ensureCardFundingTokensImported', data: { chainId, address } },
      });
    }
  }
}
