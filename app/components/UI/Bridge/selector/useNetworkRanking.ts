/*
 * Supplies the list of tradable networks to the selector, its buttons and the network sheet. The
 * allowed ranking comes from the store, and an A/B test variant decides whether it is returned as
 * it is or reordered by the user's holdings.
 */
import type { ChainRankingEntry } from '@nembra/bridge-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import {
  CHAIN_VALUE_ORDER_AB_KEY,
  CHAIN_VALUE_ORDER_EXPOSURE_METADATA,
  CHAIN_VALUE_ORDER_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { getChainValueOrder, selectChainValueOrderOverride } from './chainValueOrder';

export function useChainValueOrder(chainRanking: readonly ChainRankingEntry[]): ChainRankingEntry[] {
  const assets = useSelector(selectAssetsBySelectedAccountGroup);
  const overrides = useSelector(selectChainValueOrderOverride);
  // Summing and sorting run again only when one of the three inputs changes identity.
  return useMemo(() => getChainValueOrder(chainRanking, assets, overrides), [chainRanking, assets, overrides]);
}

/** The networks on which the user can trade, in the order of the user's A/B test variant. */
export function useNetworkRanking(enabledChainIds?: readonly string[]): readonly ChainRankingEntry[] {
  const ranking = useSelector((state: RootState) => selectAllowedChainRanking(state, enabledChainIds));
  const { variant } = useABTest(
    CHAIN_VALUE_ORDER_AB_KEY,
    CHAIN_VALUE_ORDER_VARIANTS,
    CHAIN_VALUE_ORDER_EXPOSURE_METADATA,
  );
  // Computed for both variants, because the hook inside may not be called conditionally. The
  // variant changes the order, not the set of networks.
  const ordered = useChainValueOrder(ranking);
  return variant.orderByValue ? ordered : ranking;
}
