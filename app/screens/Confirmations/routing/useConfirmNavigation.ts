import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import type { ConfirmationLoader } from '../types';

const { NO_HEADER, REDESIGNED_CONFIRMATIONS } = RouteNames.FULL_SCREEN_CONFIRMATIONS;

type ConfirmNavigation = {
  loader?: ConfirmationLoader;
  headerShown?: boolean;
  /** A navigator that has the confirmation among its own screens. Without it, the app's root confirmation opens. */
  stack?: RouteName;
};

/** For flows that add their transaction themselves: opens the confirmation, which shows a loader until then. */
export function useConfirmNavigation() {
  const { navigate } = useNavigation<NavigationReference>();
  const navigateToConfirmation = useCallback(
    ({ loader, headerShown = true, stack }: ConfirmNavigation = {}) => {
      const screen = headerShown ? REDESIGNED_CONFIRMATIONS : NO_HEADER;
      if (stack) navigate(stack, { screen, params: { loader } });
      else navigate(screen, { loader });
    },
    [navigate],
  );
  return { navigateToConfirmation };
}
