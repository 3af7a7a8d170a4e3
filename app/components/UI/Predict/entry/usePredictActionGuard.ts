import type { PredictEventValues } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEligibility } from '~/selectors/predictController';
import { openInMain } from '~/util/navigation/openInMain';

const { MODALS } = RouteNames.PREDICT;
type Attempted = (typeof PredictEventValues.ATTEMPTED_ACTION)[keyof typeof PredictEventValues.ATTEMPTED_ACTION];

export const usePredictEligibility = () => useSelector(selectPredictEligibility);

type Guarded = {
  attemptedAction?: Attempted;
  /** Set it for sales, claims and withdrawals, which are also allowed while the region is unknown. */
  takesMoneyOut?: boolean;
};

/** Runs actions only for users whom the venue serves, and explains to others why not. */
export function usePredictActionGuard({ navigation }: { navigation: Pick<NavigationReference, 'navigate'> }) {
  const { eligible: isEligible, isUnknown } = usePredictEligibility();
  return useMemo(
    () => ({
      isEligible,
      executeGuardedAction<Result>(
        action: () => Result,
        { attemptedAction, takesMoneyOut }: Guarded = {},
      ): Result | undefined {
        if (isEligible || (isUnknown && takesMoneyOut)) return action();
        if (attemptedAction) EngineHolder.context.PredictController.trackGeoBlockTriggered({ attemptedAction });
        openInMain(navigation, { screen: MODALS.ROOT, params: { screen: MODALS.UNAVAILABLE } });
        return undefined;
      },
    }),
    [isEligible, isUnknown, navigation],
  );
}
