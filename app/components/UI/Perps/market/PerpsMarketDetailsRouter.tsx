import { PerpsProMarketView } from '../pro/PerpsProMarketView';
import { useIsPerpsProModeActive } from '../pro/usePerpsMode';
import { PerpsMarketDetailsView } from './PerpsMarketDetailsView';

/** A market's screen, in the simple or the pro view. */
export function PerpsMarketDetailsRouter() {
  return useIsPerpsProModeActive() ? <PerpsProMarketView /> : <PerpsMarketDetailsView />;
}
