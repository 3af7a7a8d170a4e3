import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { createStack } from '~/util/navigation/createStack';
import { PerpsOrderBookView } from '../book/PerpsOrderBookView';
import { PerpsTransactionsView } from '../history/PerpsTransactionsView';
import { PerpsHomeView } from '../home/PerpsHomeView';
import { PerpsMarketDetailsRouter } from '../market/PerpsMarketDetailsRouter';
import { PerpsMarketListScreen } from '../markets/PerpsMarketListScreen';
import { PerpsOrderView } from '../order/PerpsOrderView';
import { PerpsOrderDetailsView } from '../orders/PerpsOrderDetailsView';
import { PerpsClosePositionView } from '../position/PerpsClosePositionView';
import { PerpsPositionsView } from '../position/PerpsPositionsView';
import { PerpsTPSLView } from '../position/PerpsTPSLView';
import { PerpsConnectionProvider } from '../providers/PerpsConnectionProvider';
import { PerpsStreamBridge } from '../providers/PerpsStreamBridge';
import { PerpsStreamProvider } from '../providers/PerpsStreamProvider';
import { WebSocketHealthToastProvider } from '../providers/WebSocketHealthToast';
import { PerpsSwitchedOff } from './PerpsSwitchedOff';
import { PerpsWebSocketHealthToast } from './PerpsWebSocketHealthToast';

const { PERPS } = RouteNames;

const PerpsScreens = createStack({
  [PERPS.HOME]: { getComponent: () => PerpsHomeView },
  [PERPS.MARKET_LIST]: { getComponent: () => PerpsMarketListScreen },
  [PERPS.MARKET_DETAILS]: { getComponent: () => PerpsMarketDetailsRouter },
  [PERPS.ORDER]: { getComponent: () => PerpsOrderView },
  [PERPS.TPSL]: { getComponent: () => PerpsTPSLView },
  [PERPS.CLOSE_POSITION]: { getComponent: () => PerpsClosePositionView },
  [PERPS.POSITIONS]: { getComponent: () => PerpsPositionsView },
  [PERPS.TRANSACTIONS]: { getComponent: () => PerpsTransactionsView },
  [PERPS.ORDER_BOOK]: { getComponent: () => PerpsOrderBookView },
  [PERPS.ORDER_DETAILS]: { getComponent: () => PerpsOrderDetailsView },
});

/** The navigator of the perps screens, which share one connection to the exchange. */
export const PerpsRoot = Object.assign(
  function PerpsRoot() {
    const tw = useTailwind();
    const mayAsk = useSelector(selectBasicFunctionalityEnabled);
    if (!mayAsk) return <PerpsSwitchedOff />;
    return (
      <PerpsConnectionProvider isFullScreen>
        <PerpsStreamProvider>
          <WebSocketHealthToastProvider>
            <View style={tw('flex-1')}>
              <PerpsScreens />
              <PerpsStreamBridge />
              <PerpsWebSocketHealthToast />
            </View>
          </WebSocketHealthToastProvider>
        </PerpsStreamProvider>
      </PerpsConnectionProvider>
    );
  },
  { screens: PerpsScreens.screens },
);
