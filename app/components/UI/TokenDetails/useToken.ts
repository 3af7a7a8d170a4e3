import { type CaipAssetType, formatAddressToAssetId, isNativeAddress } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTokenAssetQuery } from '~/components/UI/TokenSecurity';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { TokenRecord } from '~/util/assets';
import { useParams } from '~/util/navigation/navUtils';

export type Token = TokenRecord & { assetId: CaipAssetType | undefined; isNative: boolean };

/** The page's token: its record from the route, completed with data of the wallet and the token service. */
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
      // Balances use the decimals of the wallet's own record, so these win over any list.
      decimals: info?.decimals ?? record.decimals ?? listed?.decimals,
      aggregators: [record.aggregators, info?.aggregators, listed?.aggregators].find((lists) => lists?.length),
      rwaData: record.rwaData ?? listed?.rwaData,
      isNative:
        Boolean(record.isNative || record.isETH || assetId?.includes('/slip44:')) || isNativeAddress(record.address),
    }),
    [record, assetId, info, listed],
  );
}
