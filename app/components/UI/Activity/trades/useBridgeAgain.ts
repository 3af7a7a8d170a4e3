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

/** Opens the swap screen with the tokens of a trade. Nothing while it is under way, and for several sales at once. */
export function useBridgeAgain(item: ActivityItem, trade: BridgeHistoryItem | undefined): (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { sourceToken: source, destinationToken: destination, soldTokens } = item.data;
  const sourceToken = trade ? getSourceTokenFromHistoryItem(trade).token : toBridgeToken(source);
  const destToken = trade ? getDestinationTokenFromHistoryItem(trade).token : toBridgeToken(destination);
  // A stranger's contract can announce a trade that never was, with a token of its own.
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
