import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { useStore } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import type { RootState } from '~/store/types';

const { SOCIAL_LEADERBOARD, SETTINGS, SETTINGS_VIEW } = RouteNames;

/** Functions that open the traders' screens. Each trader gets a new screen, because one may lead to another. */
export function useTraderNavigation() {
  const navigation = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  return useMemo(
    () => ({
      goBack: () => navigation.goBack(),
      openTrader: (traderId: string, source: string) =>
        navigation.dispatch(StackActions.push(SOCIAL_LEADERBOARD.PROFILE, { traderId, source })),
      openPosition: (positionId: string, source: string) =>
        navigation.dispatch(StackActions.push(SOCIAL_LEADERBOARD.POSITION, { positionId, source })),
      openSignals: () => {
        // While notifications are off, open their main settings, because there are no signal settings yet.
        const place = selectIsNembraNotificationsEnabled(store.getState())
          ? { screen: SETTINGS.NOTIFICATION_SETTINGS_SECTION, params: { type: 'socialAI' } }
          : { screen: SETTINGS.NOTIFICATIONS };
        navigation.navigate(SETTINGS_VIEW, { ...place, initial: false } as object);
      },
    }),
    [navigation, store],
  );
}
