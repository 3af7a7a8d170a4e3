/*
 * Chooses between three start screens from the remote configuration, the home flag and the route's
 * parameters. The lane is settled first; the home flag matters only in the polymarket lane, where
 * legacy list parameters still lead to the older feed.
 */
import { useSelector } from 'react-redux';
import { useFirstPredictOnUsSplash } from '~/hooks/useFirstPredictOnUsOffer';
import { selectPredictHomeRedesignEnabledFlag } from '~/selectors/featureFlagController/predict';
import { useParams } from '~/util/navigation/navUtils';
import { PredictEntryPointProvider } from '../entry/entryPoint';
import { LegacyPredictFeed } from '../feeds/LegacyPredictFeed';
import { PredictHomeScreen } from '../home/PredictHomeScreen';
import { PredictNextVenueStack } from '../next/PredictNextVenueStack';
import { hasLegacyMarketListParams, resolvePredictMarketListLane, selectPredictConfig } from './lanes';
import type { PredictMarketListParams } from './usePredictNavigation';

/** The start screen: the home, or the older feed if a category was requested. */
export function PredictMarketListRoute() {
  const params = useParams<PredictMarketListParams>();
  const lane = resolvePredictMarketListLane(useSelector(selectPredictConfig), params);
  useFirstPredictOnUsSplash({ enabled: lane !== 'kalshi' });
  // Read before the early return, although only the last line uses it: React needs the same hooks
  // in each render, and the lane can change while this route is mounted.
  const hasNewHome = useSelector(selectPredictHomeRedesignEnabledFlag);
  if (lane === 'kalshi') {
    return (
      <PredictEntryPointProvider entryPoint={params.entryPoint}>
        <PredictNextVenueStack />
      </PredictEntryPointProvider>
    );
  }
  return hasNewHome && !hasLegacyMarketListParams(params) ? <PredictHomeScreen /> : <LegacyPredictFeed />;
}
