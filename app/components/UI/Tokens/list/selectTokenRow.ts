import type { AggregatedAsset } from '@nembra/asset-views';
import { type CaipAssetType, formatAddressToAssetId } from '@nembra/primitives';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import { selectIsBalanceOld, selectIsPriceOld } from '~/selectors/assets/holdingsStatus';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectShowFiatInTestnets } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { type AssetKey, isWalletAssetTestNetwork } from '~/util/assets';

export type TokenRow = {
  asset: AggregatedAsset;
  assetId: CaipAssetType | undefined;
  networkName: string;
  /** False for native coins of test networks, which have no value. */
  hasValue: boolean;
  /**
   * Price change of the last day, in percent. Rounded, so that the tiny moves of a stablecoin do not look like a loss.
   */
  percentChange?: number;
  isUnverified: boolean;
  isOld: boolean;
  isPriceOld: boolean;
};

/** All data of a row. Compared by content, so that a row does not render again when other balances change. */
export function selectTokenRow(state: RootState, key: AssetKey): TokenRow | undefined {
  const asset = selectAssetByKey(state, key);
  if (!asset) return undefined;
  const { chainId, accountId, isNative } = asset;
  const assetId = formatAddressToAssetId(asset.assetId, chainId);
  const percent = assetId && selectAssetsPrice(state)[assetId]?.pricePercentChange1d;
  return {
    asset,
    assetId,
    networkName: selectNetworkConfigurationByChainId(state, chainId)?.name ?? '',
    hasValue: selectShowFiatInTestnets(state) || !isWalletAssetTestNetwork(chainId),
    percentChange: typeof percent === 'number' ? Math.round(percent * 100) / 100 : undefined,
    isUnverified: selectIsTokenUnverified(state, { address: asset.assetId, chainId, isNative }),
    isOld: selectIsBalanceOld(state, accountId, chainId, assetId),
    isPriceOld: assetId !== undefined && selectIsPriceOld(state, assetId),
  };
}
