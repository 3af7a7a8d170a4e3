import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { useNavigation } from '@react-navigation/native';
import { useDispatch } from 'react-redux';
import { setSourceAmount } from '~/actions/bridge';
import { BridgeViewMode } from '~/constants/swaps';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { KestlyticsSwapsEventSource } from '~/util/swaps';
import { useUnverifiedToken } from '../source/useUnverifiedToken';
import { getDestinationTokenFromHistoryItem, getSourceTokenFromHistoryItem, toBridgeToken } from './tokens';

const { BRIDGE } = RouteNames;

/**
 * Returns a function that opens the swap screen with a trade's tokens. Undefined while the trade is pending, and for a
 * batch sale.
 */
export function useBridgeAgain(item: ActivityItem, trade: BridgeHistoryItem | undefined): (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { sourceToken: source, destinationToken: destination, soldTokens } = item.data;
  const sourceToken = trade ? getSourceTokenFromHistoryItem(trade).token : toBridgeToken(source);
  const destToken = trade ? getDestinationTokenFromHistoryItem(trade).token : toBridgeToken(destination);
  // An unknown contract can announce a trade that never happened, with its own token.
  const isInDoubt = useUnverifiedToken(item) !== undefined && !trade && !getLocalGroup(item);
  if (item.status === 'pending' || soldTokens || !sourceToken || !destToken || isInDoubt) return undefined;

  return function handleBridgeAgain() {
    dispatch(setSourceAmount(undefined));
    const params = {
      sourcePage: 'BridgeTransactionDetails',
      bridgeViewMode: item.type === 'bridge' ? BridgeViewMode.Bridge : BridgeViewMode.Swap,
      sourceToken,
      destToken,
      location: KestlyticsSwapsEventSource.MainView,
      scrollToTopOnNav: true,
    };
    navigate(BRIDGE.ROOT, { screen: BRIDGE.BRIDGE_VIEW, params });
  };
}
