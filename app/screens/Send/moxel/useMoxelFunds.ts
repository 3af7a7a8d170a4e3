import type { CaipAssetType } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { askWalletMoxel } from '~/core/Moxels';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { Funds } from '../amount/readEntry';
import { useSendContext } from '../SendContext';
import { toTokenMinimalUnit } from '../transfer/amounts';
import type { SendAsset } from '../types';

/**
 * The sender's balance of a non-EVM asset. `feeWei` is the part that a maximum payment has to leave: the fee and the
 * chain's minimum balance.
 */
export function useMoxelFunds(asset: SendAsset, decimals: number): Funds & { coinSymbol: string } {
  const { address, chainId = '', isNative = false, symbol = '' } = asset;
  const { fromAccount } = useSendContext();
  const listed = useSelector((state: RootState) => selectAssetByKey(state, { address, chainId })?.rawBalance);
  const price = useSelector((state: RootState) => selectAssetsPrice(state)[address as CaipAssetType]?.price);
  const assetId = address as CaipAssetType;
  const { data: spendable } = useQuery({
    queryKey: ['spendable', fromAccount?.id, assetId],
    queryFn: () => askWalletMoxel(fromAccount!, 'getSpendable', { accountId: fromAccount!.id, assetId }),
    enabled: fromAccount !== undefined,
    gcTime: 0,
    staleTime: 0,
    retry: false,
    networkMode: 'always',
  });
  const balance = listed === undefined ? undefined : BigInt(listed);
  const spendableUnits = spendable && toTokenMinimalUnit(spendable.amount, decimals);
  const isKnown = balance !== undefined && spendableUnits !== undefined && spendableUnits <= balance;
  return {
    decimals,
    isCoin: isNative,
    balance,
    feeWei: isNative && isKnown ? balance - spendableUnits : 0n,
    fiatRate: price ? new BigNumber(price).toFixed() : undefined,
    coinSymbol: symbol,
  };
}
