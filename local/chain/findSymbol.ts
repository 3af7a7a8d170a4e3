import { foreignAssets } from './foreignAssets';
import { mainNetworks } from './networks';
import { startingTokens } from './startingState';

const SYMBOLS = new Map<string, string>([
  ...Object.values(foreignAssets).map(({ assetId, symbol }): [string, string] => [assetId.toLowerCase(), symbol]),
  ...mainNetworks.flatMap(({ chainId, coinType, symbol }): [string, string][] => [
    [`eip155:${chainId}/slip44:${coinType}`, symbol],
    [`eip155:${chainId}/erc20:0x${'0'.repeat(40)}`, symbol],
    ...startingTokens(chainId).map((token): [string, string] => [
      `eip155:${chainId}/erc20:${token.address.toLowerCase()}`,
      token.symbol,
    ]),
  ]),
]);

/** The symbol of a main network's coin or initial token. Tokens deployed later have none, whatever name they claim. */
export function findSymbol(assetId: string): string | undefined {
  return SYMBOLS.get(assetId.toLowerCase());
}
