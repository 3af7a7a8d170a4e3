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

/** All screens of the feature, for the venue that is enabled. */
export const PredictRoot = Object.assign(
  function PredictRoot() {
    const tw = useTailwind();
    const mayAsk = useSelector(selectBasicFunctionalityEnabled);
    const { screen, params } = useParams<PredictRootParams>();
    const lane = resolvePredictRootLane(useSelector(selectPredictConfig), { screen, params });
    useEffect(() => {
      // The user's eligibility may have changed since the last check.
      if (mayAsk) void EngineHolder.context.PredictController.refreshEligibility();
    }, [mayAsk]);
    useFreshMarketsWithFlags();
    if (!mayAsk) return <PredictSwitchedOff />;
    // Different keys, so that the screens of one venue do not stay in the stack of the other.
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

/** Markets that were read before the flags arrived contain no games, so they are read again. */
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
