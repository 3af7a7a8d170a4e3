import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { PerpsHomeView } from '../home/PerpsHomeView';
import { PerpsMarketListScreen } from '../markets/PerpsMarketListScreen';
import { PerpsConnectionProvider } from '../providers/PerpsConnectionProvider';
import { PerpsStreamProvider } from '../providers/PerpsStreamProvider';

const { PERPS } = RouteNames;

const PerpsScreens = createStack({
  [PERPS.HOME]: { getComponent: () => PerpsHomeView },
  [PERPS.MARKET_LIST]: { getComponent: () => PerpsMarketListScreen },
});

/** The perps screens, which share one connection to the exchange. */
export const PerpsRoot = Object.assign(
  function PerpsRoot() {
    return (
      <PerpsConnectionProvider>
        <PerpsStreamProvider>
          <PerpsScreens />
        </PerpsStreamProvider>
      </PerpsConnectionProvider>
    );
  },
  { screens: PerpsScreens.screens },
);
