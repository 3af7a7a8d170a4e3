/*
 * Requests DeFi positions and turns the stored ones into protocol groups with a total. Requests
 * and reads are separate: an effect asks a controller to fetch, and selectors deliver what the
 * store holds. When both versions are enabled, the second one is used.
 */
import { type DeFiProtocolGroup, groupByProtocol } from '@nembra/defi-positions-controller';
import { useEffect, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useFiatNormalizer } from '~/components/UI/Homepage';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectSelectedDeFiPositions, selectSelectedDeFiPositionsV2 } from '~/selectors/defiPositionsController';
import {
  selectDeFiPositionsSectionEnabled,
  selectDeFiPositionsV2SectionEnabled,
} from '~/selectors/featureFlagController/defi';

export type DeFiPositionsView = {
  isEnabled: boolean;
  /** unavailable: the service has never answered. */
  status: 'loading' | 'unavailable' | 'ready';
  /** The last request failed, so the positions may be outdated. */
  isOld: boolean;
  /** In the user's currency. */
  protocols: DeFiProtocolGroup[];
  /** Debts are subtracted. */
  total: number;
  refresh(): Promise<void>;
};

/** The selected account's positions on the enabled networks, from whichever version of the service is enabled. */
export function useDeFiPositions(): DeFiPositionsView {
  const isV2 = useSelector(selectDeFiPositionsV2SectionEnabled);
  const isV1 = useSelector(selectDeFiPositionsSectionEnabled);
  // The flag that picks the selector here also picks the controller in `refreshDeFiPositions`. The
  // two must agree, or the view would read one version's state while refreshing the other's.
  const { status, isKnown, positions } = useSelector(
    isV2 ? selectSelectedDeFiPositionsV2 : selectSelectedDeFiPositions,
  );
  const { toUserCurrency } = useFiatNormalizer();
  const groupId = useSelector(selectSelectedAccountGroupId);
  const currency = useSelector(selectCurrentCurrency);
  const isEnabled = isV1 || isV2;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another account or currency needs a new request
  useEffect(() => {
    if (isEnabled) void refreshDeFiPositions(isV2);
  }, [isEnabled, isV2, groupId, currency]);

  // Known positions win over a failed request: with `isKnown` true and `status` "unavailable", the
  // view is "ready" with `isOld` true, so the earlier positions stay visible.
  return useMemo(() => {
    // Only the first version's values are converted to the user's currency here, and the second's
    // are used as they are. This comes before the grouping, so that groups and total are built
    // from converted values. A missing value stays undefined and doesn't become 0, which lets the
    // rows tell unpriced from worthless.
    const converted = isV2
      ? positions
      : positions.map(({ marketValue, ...position }) => ({
          ...position,
          marketValue: marketValue === undefined ? undefined : toUserCurrency(marketValue),
        }));
    const protocols = groupByProtocol(converted);
    return {
      isEnabled,
      status: isKnown ? 'ready' : status === 'unavailable' ? 'unavailable' : 'loading',
      isOld: status === 'unavailable',
      protocols,
      total: protocols.reduce((sum, { marketValue }) => sum + marketValue, 0),
      refresh: () => refreshDeFiPositions(isV2),
    };
  }, [isEnabled, isV2, status, isKnown, positions, toUserCurrency]);
}

async function refreshDeFiPositions(isV2: boolean): Promise<void> {
  const { DeFiPositionsController, DeFiPositionsControllerV2 } = EngineHolder.context;
  await (isV2 ? DeFiPositionsControllerV2 : DeFiPositionsController).fetchDeFiPositions();
}
