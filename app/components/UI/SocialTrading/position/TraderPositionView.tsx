/*
 * Loads the position named in the route and picks one of three views: the content, a skeleton
 * while the query is pending, or a fallback with a retry. It also reports the visit to analytics
 * once the position is there. Loaded data win over the pending state.
 */
import { Screen, TabEmptyState, TextButton, useTailwind } from '@nembra/design-system';
import type { Position } from '@nembra/social-controllers';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { buildFollowTradingTokenContext, useSocialLeaderboardAnalytics } from '../frame/analytics';
import { navigateToSocialLeaderboard } from '../frame/openTraders';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';
import { PositionContent } from './PositionContent';
import { TraderPositionSkeleton } from './TraderPositionSkeleton';
import { usePosition } from './usePosition';

/** One position of a trader, opened from a list, a signal or a link. */
export function TraderPositionView() {
  const { positionId, source } = useParams<RouteParams[typeof RouteNames.SOCIAL_LEADERBOARD.POSITION]>();
  const { goBack } = useTraderNavigation();
  // The position can be undefined after a successful load too, since usePosition withholds perps
  // positions when perps are turned off. That case ends in the fallback as well.
  const { position, isPending, readAgain } = usePosition(positionId);
  // Has to run before the early return below, so that the order of hooks stays the same when the
  // position arrives.
  useVisit(position, source);
  // The key remounts the content when the route switches to another position, so no local state
  // carries over from the previous one.
  if (position) return <PositionContent key={positionId} position={position} source={source} readAgain={readAgain} />;
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      testID={ids.CONTAINER}
    >
      {isPending ? <TraderPositionSkeleton /> : <Fallback onRetry={() => void readAgain()} />}
    </Screen>
  );
}

/**
 * Offers two ways out: the list of traders, or another attempt through readAgain, which renews the
 * answers first and then refetches this position.
 */
function Fallback({ onRetry }: { onRetry: () => void }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const seeTraders = useCallback(() => navigateToSocialLeaderboard(navigate), [navigate]);
  return (
    <View style={tw('flex-1 items-center justify-center gap-4 pb-24')} testID={ids.FALLBACK}>
      <TabEmptyState
        description={strings('social_leaderboard.trader_position.missing')}
        actionButtonText={strings('social_leaderboard.trader_position.see_traders')}
        onAction={seeTraders}
        actionButtonProps={{ testID: ids.FALLBACK_PRIMARY_ACTION }}
      />
      <TextButton onPress={onRetry}>{strings('social_leaderboard.try_again')}</TextButton>
    </View>
  );
}

/** Tracks each opened position once. */
function useVisit(position: Position | undefined, source: string | undefined): void {
  const { track } = useSocialLeaderboardAnalytics();
  // Undefined until the position is loaded. A refetch that changes only the figures keeps the id,
  // so the effect below doesn't run again; a different id does trigger it.
  const id = position?.positionId;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the id identifies the position, whose figures change.
  useEffect(() => {
    // The first run usually comes before the data. Nothing is sent then, and the arrival of the id
    // starts the effect again.
    if (!position) return;
    track(KestlyticsEvents.SOCIAL_FOLLOW_TRADING_TOKEN_SCREEN_VIEWED, buildFollowTradingTokenContext(position, source));
  }, [id]);
}
