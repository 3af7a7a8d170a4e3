import { PerpsProMarketView } from '../pro/PerpsProMarketView';
import { useIsPerpsProModeActive } from '../pro/usePerpsMode';
import { PerpsMarketDetailsView } from './PerpsMarketDetailsView';

/** The screen of one market, as much of it as the user wants. */
export function PerpsMarketDetailsRouter() {
  return useIsPerpsProModeActive() ? <PerpsProMarketView /> : <PerpsMarketDetailsView />;
}
