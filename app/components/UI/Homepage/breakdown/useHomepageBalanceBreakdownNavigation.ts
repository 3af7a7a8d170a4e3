import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import type { SliceKey } from './slices';

const SLICE_ROUTES: Partial<Record<SliceKey, RouteName>> = { tokens: RouteNames.WALLET.TOKENS_FULL_VIEW };

/** Gives what a press on a slice's row does; nothing for a slice without a screen. */
export function useHomepageBalanceBreakdownNavigation(): (slice: SliceKey) => (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  return (slice) => {
    const route = SLICE_ROUTES[slice];
    return route && (() => navigate(route));
  };
}
