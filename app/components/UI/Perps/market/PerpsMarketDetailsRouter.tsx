import { PerpsMarketDetailsView } from './PerpsMarketDetailsView';

/** The screen of one market. */
export function PerpsMarketDetailsRouter() {
  return <PerpsMarketDetailsView />;
}
