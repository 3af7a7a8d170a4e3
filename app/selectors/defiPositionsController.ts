import type { DeFiPosition, DeFiPositionsStatus } from '@nembra/defi-positions-controller';
import { isEvmAccountType } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectEnabledNetworksByNamespace } from '~/selectors/networkEnablementController';
import type { RootState } from '~/store/types';
import { getMaybeHexChainId } from '~/util/assets';
import { selectSelectedAccountGroupInternalAccounts } from './accountTreeController';
import { selectCurrentCurrency } from './currencyRateController';

const NO_POSITIONS: Record<string, DeFiPosition[]> = Object.freeze({});

export const selectDeFiPositionsV2State = (state: RootState): Record<string, DeFiPosition[]> =>
  state.engine.backgroundState.DeFiPositionsControllerV2?.allDeFiPositionsV2 ?? NO_POSITIONS;

/** Keeps the positions on enabled EVM networks, and all positions on other networks, which cannot be disabled here. */
export function filterDeFiPositionsByEnabledNetworks<Position extends { chainId?: string }>(
  positions: readonly Position[],
  enabledNetworkMap: Readonly<Record<string, Readonly<Record<string, boolean>>>>,
): Position[] {
  return positions.filter(({ chainId }) => {
    const hexChainId = chainId === undefined ? undefined : getMaybeHexChainId(chainId);
    return !hexChainId || enabledNetworkMap.eip155?.[hexChainId] === true;
  });
}

export type SelectedDeFiPositions = {
  /** The status of the last request. */
  status: DeFiPositionsStatus;
  /** Whether any request has ever succeeded. */
  isKnown: boolean;
  positions: DeFiPosition[];
};

/** The selected account's positions, with values in the user's currency. */
export const selectSelectedDeFiPositionsV2 = createSelector(
  [
    selectSelectedAccountGroupInternalAccounts,
    selectDeFiPositionsV2State,
    (state: RootState) => state.engine.backgroundState.DeFiPositionsControllerV2?.statusByAccount,
    (state: RootState) => state.engine.backgroundState.DeFiPositionsControllerV2?.currencyByAccount,
    selectCurrentCurrency,
    selectEnabledNetworksByNamespace,
  ],
  (group, all, statuses = {}, currencies = {}, currency, enabled): SelectedDeFiPositions => {
    const known = group.flatMap(({ id }) => statuses[id] ?? []);
    const status = known.find((one) => one === 'unavailable') ?? known[0] ?? 'unknown';
    // Ignore values in another currency: after the user changes the currency, the positions are unknown until the
    // service has responded.
    const accounts = group.filter(({ id }) => currencies[id]?.toLowerCase() === currency.toLowerCase());
    const positions = accounts.flatMap(({ id }) => all[id] ?? []);
    const isKnown = accounts.some(({ id }) => all[id] !== undefined);
    return { status, isKnown, positions: filterDeFiPositionsByEnabledNetworks(positions, enabled) };
  },
);

/** The selected account's positions, with values in US dollars. */
export const selectSelectedDeFiPositions = createSelector(
  [
    selectSelectedAccountGroupInternalAccounts,
    (state: RootState) => state.engine.backgroundState.DeFiPositionsController?.allDeFiPositions,
    selectEnabledNetworksByNamespace,
  ],
  (accounts, all = {}, enabled): SelectedDeFiPositions => {
    const address = accounts.find(({ type }) => isEvmAccountType(type))?.address.toLowerCase();
    const { status = 'unknown', positions } = (address && all[address]) || {};
    const shown = filterDeFiPositionsByEnabledNetworks(positions ?? [], enabled);
    return { status, isKnown: positions !== undefined, positions: shown };
  },
);
