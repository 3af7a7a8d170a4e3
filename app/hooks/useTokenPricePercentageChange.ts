import { formatAddressToAssetId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { TokenRecord } from '~/util/assets';

/** The price change of a tracked token over one day, in percent. */
export function useTokenPricePercentageChange({
  address,
  caipAssetId,
  chainId,
}: Pick<TokenRecord, 'address' | 'caipAssetId' | 'chainId'>): number | undefined {
  const assetId = formatAddressToAssetId(caipAssetId ?? address, chainId);
  return useSelector((state: RootState) =>
    assetId ? selectAssetsPrice(state)[assetId]?.pricePercentChange1d : undefined,
  );
}
