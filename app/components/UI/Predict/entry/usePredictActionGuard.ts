import type { PredictEventValues } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEligibility } from '~/selectors/predictController';
import { openInMain } from '~/util/navigation/openInMain';
import { tellWhileWaiting } from '~/util/tellWhileWaiting';

const { MODALS } = RouteNames.PREDICT;
type Attempted = (typeof PredictEventValues.ATTEMPTED_ACTION)[keyof typeof PredictEventValues.ATTEMPTED_ACTION];

export const usePredictEligibility = () => useSelector(selectPredictEligibility);

type Guarded = {
  attemptedAction?: Attempted;
  /** Set it for sales, claims and withdrawals, which are also allowed while the region is unknown. */
  takesMoneyOut?: boolean;
};

let waiting: (() => void) | undefined;

/** Asks for the user's region, which nobody may have asked for since the start. Only the last press counts. */
async function askForRegion(onAnswer: () => void): Promise<void> {
  const isAsking = waiting !== undefined;
  waiting = onAnswer;
  if (isAsking) return;
  const asking = EngineHolder.context.PredictController.refreshEligibility();
  await tellWhileWaiting(asking, strings('predict.unavailable.checking'));
  const last = waiting;
  waiting = undefined;
  last();
}

/** Runs actions only for users whom the venue serves, and explains to others why not. */
export function usePredictActionGuard({ navigation }: { navigation: Pick<NavigationReference, 'navigate'> }) {
  const { eligible: isEligible, isUnknown } = usePredictEligibility();
  const isMounted = useIsMounted();
  return useMemo(
    () => ({
      isEligible,
      executeGuardedAction<Result>(
        action: () => Result,
        { attemptedAction, takesMoneyOut }: Guarded = {},
      ): Result | undefined {
        if (isEligible || (isUnknown && takesMoneyOut)) return action();
        const { PredictController } = EngineHolder.context;
        const refuse = () => {
          if (attemptedAction) PredictController.trackGeoBlockTriggered({ attemptedAction });
          openInMain(navigation, { screen: MODALS.ROOT, params: { screen: MODALS.UNAVAILABLE } });
        };
        const goOn = () => {
          // The user may have left since, or chosen something else.
          if (isMounted.current) PredictController.state.eligibility.eligible ? action() : refuse();
        };
        if (isUnknown) void askForRegion(goOn);
        else refuse();
        return undefined;
      },
    }),
    [isEligible, isMounted, isUnknown, navigation],
  );
}
