import { type CaipAssetType, getChainIdOfAsset, XlmScope } from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { askWalletMoxel } from '~/core/Moxels';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';

export type SpendableBalance =
  | { hasSpendableBalance: true; spendableBalance: string; minimumReserveBalance: string }
  | { hasSpendableBalance: false; spendableBalance?: undefined; minimumReserveBalance?: undefined };

const NONE: SpendableBalance = { hasSpendableBalance: false };

/** The part of a native coin's balance that can be sent, on networks that reserve some of it for the account. */
export function useSpendableBalance({ assetId, balance }: { assetId?: CaipAssetType; balance?: string }) {
  const chainId = assetId && getChainIdOfAsset(assetId);
  const account = useSelector(selectSelectedInternalAccountByScope)(XlmScope.Pubnet);
  const isConcerned = chainId === XlmScope.Pubnet && assetId?.includes('/slip44:') && account?.metadata.moxel;
  const { data } = useQuery({
    // The balance is part of the key, because a new balance has another spendable part.
    queryKey: ['spendable', account?.id, assetId, balance],
    queryFn: isConcerned
      ? () => askWalletMoxel(account, 'getSpendable', { accountId: account.id, assetId: assetId! })
      : skipToken,
    gcTime: 0,
    retry: false,
    networkMode: 'always',
  });
  if (!data || balance === undefined) return NONE;
  const reserve = new BigNumber(balance).minus(data.amount);
  if (!reserve.isPositive() || reserve.isZero()) return NONE;
  return {
    hasSpendableBalance: true,
    spendableBalance: data.amount,
    minimumReserveBalance: reserve.toFixed(),
  } as const;
}
