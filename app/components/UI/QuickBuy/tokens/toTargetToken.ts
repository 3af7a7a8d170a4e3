import type { BridgeToken } from '@nembra/bridge-controller';
import { formatAddressToAssetId } from '@nembra/primitives';
import { convertApiTokenToBridgeToken } from '~/util/swaps';
import type { QuickBuyTarget } from '../types';

type Facts = {
  /** The wallet's own data of the token. */
  known?: { decimals?: number; image?: string; symbol?: string; name?: string };
  /** The token service's data. */
  listed?: { decimals?: number; symbol?: string; name?: string };
};

/**
 * Converts the target to a tradable token. Undefined while its decimals are not known, because amounts depend on them.
 */
export function toTargetToken(
  { tokenAddress, tokenSymbol, tokenName, tokenDecimals, chain }: QuickBuyTarget,
  { known, listed }: Facts,
): BridgeToken | undefined {
  const assetId = formatAddressToAssetId(tokenAddress, chain);
  const decimals =
    known?.decimals ?? listed?.decimals ?? tokenDecimals ?? (assetId?.includes('/slip44:60') ? 18 : undefined);
  if (!assetId || decimals === undefined) return undefined;
  // The target's name is unchecked, so the token's own name takes precedence.
  const symbol = known?.symbol || listed?.symbol || tokenSymbol;
  const name = known?.name || listed?.name || tokenName || symbol;
  const token = { assetId, symbol, name, decimals };
  return convertApiTokenToBridgeToken(token, known?.image);
}
