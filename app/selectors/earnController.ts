import { getDefaultEarnControllerState, type PooledStakingChainState } from '@nembra/earn-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { type ApyData, getApyData } from '~/util/earn';

export type PooledStakingRecord = PooledStakingChainState & { vaultApy: ApyData };

const NOTHING_YET = getDefaultEarnControllerState();

const selectEarnControllerState = (state: RootState) => state.engine.backgroundState.EarnController ?? NOTHING_YET;

export const selectLendingMarkets = (state: RootState) => selectEarnControllerState(state).lending.markets;
/** The selected account's lending positions; undefined until they are loaded. */
export const selectLendingPositions = (state: RootState) => selectEarnControllerState(state).lending.positions;

const selectPooledStakingPerChain = createSelector(
  [(state: RootState) => selectEarnControllerState(state).pooled_staking],
  ({ isEligible, ...chains }): Readonly<Record<number, PooledStakingRecord>> =>
    Object.fromEntries(
      Object.entries(chains).map(([chainId, entry]) => [
        chainId,
        { ...entry, vaultApy: getApyData(entry.vaultApyAverages) },
      ]),
    ),
);

const forChain =
  <Field extends keyof PooledStakingRecord>(field: Field) =>
  (chainId: number) =>
  (state: RootState): PooledStakingRecord[Field] | undefined =>
    selectPooledStakingPerChain(state)[chainId]?.[field];

/** Selectors for the staking pools, by decimal chain id. */
export const pooledStakingSelectors = {
  selectEligibility: (state: RootState) => selectEarnControllerState(state).pooled_staking.isEligible,
  selectPooledStakingPerChain,
  selectPooledStakingForChain: (chainId: number) => (state: RootState) => selectPooledStakingPerChain(state)[chainId],
  selectVaultMetadataForChain: forChain('vaultMetadata'),
  selectPoolStakesForChain: forChain('pooledStakes'),
  selectExchangeRateForChain: forChain('exchangeRate'),
  selectVaultDailyApysForChain: forChain('vaultDailyApys'),
  selectVaultApyAveragesForChain: forChain('vaultApyAverages'),
  selectVaultApyForChain: forChain('vaultApy'),
};
