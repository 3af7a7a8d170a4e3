import { useTailwind } from '@nembra/design-system';
import { resolvePredictFeatureFlags } from '@nembra/predict-controller';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { EngineHolder } from '~/core/Engine/holder';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { PredictEntryPointProvider } from '../entry/entryPoint';
import { PredictNextVenueStack } from '../next/PredictNextVenueStack';
import { PredictPreviewSheetProvider } from '../order/PredictPreviewSheetProvider';
import { type PredictRootParams, resolvePredictRootLane, selectPredictConfig } from './lanes';
import { OldPricesNote } from './OldPricesNote';
import { PredictPolymarketStack } from './PredictPolymarketStack';
import { PredictSwitchedOff } from './PredictSwitchedOff';

/** All screens of predictions: those of the venue that is on. */
export const PredictRoot = Object.assign(
  function PredictRoot() {
    const tw = useTailwind();
    const mayAsk = useSelector(selectBasicFunctionalityEnabled);
    const { screen, params } = useParams<PredictRootParams>();
    const lane = resolvePredictRootLane(useSelector(selectPredictConfig), { screen, params });
    useEffect(() => {
      // Whether the venue serves the user may have changed since it was asked.
      if (mayAsk) void EngineHolder.context.PredictController.refreshEligibility();
    }, [mayAsk]);
    useFreshMarketsWithFlags();
    if (!mayAsk) return <PredictSwitchedOff />;
    // Two keys: what was opened at one venue must not stay in the stack of the other.
    return lane === 'kalshi' ? (
      <PredictEntryPointProvider key="kalshi" entryPoint={params?.entryPoint}>
        <PredictNextVenueStack />
      </PredictEntryPointProvider>
    ) : (
      <PredictPreviewSheetProvider key="polymarket">
        <View style={tw('flex-1')}>
          <PredictPolymarketStack />
          <OldPricesNote />
        </View>
      </PredictPreviewSheetProvider>
    );
  },
  { screens: { ...PredictPolymarketStack.screens, ...PredictNextVenueStack.screens } },
);

const selectReadingFlags = createSelector([selectRemoteFeatureFlags], (flags) =>
  JSON.stringify(resolvePredictFeatureFlags(flags)),
);

/** What was read before the flags had come knows of no games: it is read again. */
function useFreshMarketsWithFlags(): void {
  const queryClient = useQueryClient();
  const flags = useSelector(selectReadingFlags);
  const readWith = useRef(flags);
  useEffect(() => {
    if (readWith.current === flags) return;
    readWith.current = flags;
    void queryClient.invalidateQueries({ queryKey: ['predict'] });
  }, [flags, queryClient]);
}
