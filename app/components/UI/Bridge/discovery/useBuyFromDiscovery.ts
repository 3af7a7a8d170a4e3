import type { BridgeToken } from '@nembra/bridge-controller';
import { isCaipAssetType } from '@nembra/primitives';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { TokenSelectorType } from '~/constants/swaps';
import { convertApiTokenToBridgeToken } from '~/util/swaps';
import { useChooseToken } from '../selector/useChooseToken';

/** Undefined if the record cannot be converted to a token. */
export function toDiscoveredToken({
  assetId,
  symbol,
  name,
  decimals,
  rwaData,
}: TrendingRowAsset): BridgeToken | undefined {
  if (!isCaipAssetType(assetId)) return undefined;
  return convertApiTokenToBridgeToken({ assetId, symbol, name, decimals, rwaData });
}

/** Selects a suggested token as the one to buy. */
export function useBuyFromDiscovery(): (token: TrendingRowAsset) => void {
  const choose = useChooseToken(TokenSelectorType.Dest);
  return (token) => {
    const bought = toDiscoveredToken(token);
    if (bought) choose(bought);
  };
}
