/*
 * Gives a screen a function that opens the details page of a perps market. The source is fixed
 * when the hook is called, the market on each press, and the state is read at that moment, so the
 * hook does not render again when the store changes.
 */
import { useNavigation } from '@react-navigation/native';
import { useStore } from 'react-redux';
import { openPerps } from '~/components/UI/Perps';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';

/** Opens a perps market, without starting a trade. */
export function useOpenMarket(source: string) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  return (market: { symbol: string; name?: string }) =>
    openPerps(navigate, store.getState(), {
      screen: RouteNames.PERPS.MARKET_DETAILS,
      params: { market, source },
    });
}
