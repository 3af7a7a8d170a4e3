import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { PredictPolymarketStack } from './PredictPolymarketStack';
import { PredictSwitchedOff } from './PredictSwitchedOff';

/** All screens of predictions. */
export const PredictRoot = Object.assign(
  function PredictRoot() {
    const mayAsk = useSelector(selectBasicFunctionalityEnabled);
    useEffect(() => {
      // Whether the venue serves the user may have changed since it was asked.
      if (mayAsk) void EngineHolder.context.PredictController.refreshEligibility();
    }, [mayAsk]);
    return mayAsk ? <PredictPolymarketStack /> : <PredictSwitchedOff />;
  },
  { screens: PredictPolymarketStack.screens },
);
