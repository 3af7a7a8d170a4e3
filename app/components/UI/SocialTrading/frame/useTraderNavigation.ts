import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { SOCIAL_LEADERBOARD, SETTINGS, SETTINGS_VIEW } = RouteNames;

/** The ways between the traders' screens. One trader may lead to another: each gets a screen of its own. */
export function useTraderNavigation() {
  const navigation = useNavigation<NavigationReference>();
  return useMemo(
    () => ({
      goBack: () => navigation.goBack(),
      openTrader: (traderId: string, source: string) =>
        navigation.dispatch(StackActions.push(SOCIAL_LEADERBOARD.PROFILE, { traderId, source })),
      openPosition: (positionId: string, source: string) =>
        navigation.dispatch(StackActions.push(SOCIAL_LEADERBOARD.POSITION, { positionId, source })),
      openSignals: () =>
        navigation.navigate(SETTINGS_VIEW, {
          screen: SETTINGS.NOTIFICATION_SETTINGS_SECTION,
          params: { type: 'socialAI' },
          initial: false,
        } as object),
    }),
    [navigation],
  );
}
