import { formatChainIdToCaip } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';

const selectHighestBalanceChainId = createSelector([selectAssetsBySelectedAccountGroup], (assetsByChain) => {
  const totals = Object.entries(assetsByChain).map(([chainId, assets]) => ({
    chainId,
    worth: assets.reduce((sum, { fiat }) => sum + (fiat?.balance ?? 0), 0),
  }));
  const highest = Math.max(0, ...totals.map(({ worth }) => worth));
  return highest > 0 ? totals.find(({ worth }) => worth === highest)?.chainId : undefined;
});

/** The chain with the user's highest balance. Undefined if the user has no money. */
export function useHighestBalanceCaipChainId() {
  const chainId = useSelector(selectHighestBalanceChainId);
  return chainId && formatChainIdToCaip(chainId);
}
