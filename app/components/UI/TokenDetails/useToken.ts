import { type CaipAssetType, formatAddressToAssetId, isNativeAddress } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTokenAssetQuery } from '~/components/UI/TokenSecurity';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { TokenRecord } from '~/util/assets';
import { useParams } from '~/util/navigation/navUtils';

export type Token = TokenRecord & { assetId: CaipAssetType | undefined; isNative: boolean };

/** The page's token: its record, completed by what the wallet and the token service know of it. */
export function useToken(): Token {
  const record = useParams<TokenRecord>();
  const assetId = formatAddressToAssetId(record.caipAssetId ?? record.address, record.chainId);
  const info = useSelector((state: RootState) => assetId && selectAssetsInfo(state)[assetId]);
  const { data: listed } = useTokenAssetQuery(assetId);

  return useMemo(
    () => ({
      ...record,
      assetId,
      name: record.name || info?.name || listed?.name,
      symbol: record.symbol || info?.symbol || listed?.symbol,
      // Amounts are counted with the decimals of the wallet's own books, whatever another list says.
      decimals: info?.decimals ?? record.decimals ?? listed?.decimals,
      aggregators: [record.aggregators, info?.aggregators, listed?.aggregators].find((lists) => lists?.length),
      rwaData: record.rwaData ?? listed?.rwaData,
      isNative:
        Boolean(record.isNative || record.isETH || assetId?.includes('/slip44:')) || isNativeAddress(record.address),
    }),
    [record, assetId, info, listed],
  );
}
