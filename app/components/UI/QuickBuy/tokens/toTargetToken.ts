import type { BridgeToken } from '@nembra/bridge-controller';
import { formatAddressToAssetId } from '@nembra/primitives';
import { convertApiTokenToBridgeToken } from '~/util/swaps';
import type { QuickBuyTarget } from '../types';

type Facts = {
  /** What the wallet knows of it. */
  known?: { decimals?: number; image?: string; symbol?: string; name?: string };
  /** What the service of tokens says. */
  listed?: { decimals?: number; symbol?: string; name?: string };
};

/** The target as a token that can be traded; nothing while its decimals are unknown, with which amounts are counted. */
export function toTargetToken(
  { tokenAddress, tokenSymbol, tokenName, tokenDecimals, chain }: QuickBuyTarget,
  { known, listed }: Facts,
): BridgeToken | undefined {
  const assetId = formatAddressToAssetId(tokenAddress, chain);
  const decimals =
    known?.decimals ?? listed?.decimals ?? tokenDecimals ?? (assetId?.includes('/slip44:60') ? 18 : undefined);
  if (!assetId || decimals === undefined) return undefined;
  // Whoever names a target can call it anything: the token's own name comes first.
  const symbol = known?.symbol || listed?.symbol || tokenSymbol;
  const name = known?.name || listed?.name || tokenName || symbol;
  const token = { assetId, symbol, name, decimals };
  return convertApiTokenToBridgeToken(token, known?.image);
}
