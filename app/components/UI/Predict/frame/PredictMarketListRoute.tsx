import { useSelector } from 'react-redux';
import { selectPredictHomeRedesignEnabledFlag } from '~/selectors/featureFlagController/predict';
import { useParams } from '~/util/navigation/navUtils';
import { LegacyPredictFeed } from '../feeds/LegacyPredictFeed';
import { PredictHomeScreen } from '../home/PredictHomeScreen';
import { hasLegacyMarketListParams } from './lanes';
import type { PredictMarketListParams } from './usePredictNavigation';

/** Where predictions begin: the home, or the feed for those who want one category. */
export function PredictMarketListRoute() {
  const params = useParams<PredictMarketListParams>();
  const hasNewHome = useSelector(selectPredictHomeRedesignEnabledFlag);
  return hasNewHome && !hasLegacyMarketListParams(params) ? <PredictHomeScreen /> : <LegacyPredictFeed />;
}
