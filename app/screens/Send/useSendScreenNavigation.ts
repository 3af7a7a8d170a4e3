import { useNavigation, useRoute } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { SEND } = RouteNames;

type SendScreen = typeof SEND.ASSET | typeof SEND.AMOUNT | typeof SEND.RECIPIENT;

/** Opens another step of the current send, with the parameters of the first one. */
export function useSendScreenNavigation(): { gotToSendScreen(screen?: SendScreen): void } {
  const { navigate } = useNavigation<NavigationReference>();
  const { params } = useRoute();
  return useMemo(
    () => ({ gotToSendScreen: (screen = SEND.AMOUNT) => navigate(SEND.DEFAULT, { screen, params }) }),
    [navigate, params],
  );
}
