import { type CaipChainId, formatChainIdToCaip, isStakingContractAssetId, toAssetId } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectAssetsBySelectedAccountGroup, selectStakedAssets } from './assetList';

/**
 * Returns a function that tells whether a pool position also appears in the selected account's token list with a value,
 * as a receipt token or as staked coins.
 */
export const selectIsHeldAsToken = createSelector(
  [selectAssetsBySelectedAccountGroup, selectStakedAssets],
  (chains, staked) => {
    const assets = Object.values(chains).flat();
    const valued = new Set(
      assets.flatMap(({ address, chainId, fiat }) => {
        const caipChainId = formatChainIdToCaip(chainId);
        return address && fiat?.balance ? (toAssetId(address, caipChainId) ?? []) : [];
      }),
    );
    const hasStake = staked.some(({ stakedAsset }) => Number(stakedAsset.balance) > 0);
    return ({ poolAddress, chainId }: { poolAddress: string; chainId: CaipChainId }): boolean => {
      const assetId = toAssetId(poolAddress, chainId);
      return assetId !== undefined && (valued.has(assetId) || (hasStake && isStakingContractAssetId(assetId)));
    };
  },
);
