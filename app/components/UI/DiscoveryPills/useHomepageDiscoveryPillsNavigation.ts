/*
 * Gives each pill its way to open: two go through the actions of their features, and two open
 * Explore on a tab with the pill source.
 */
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { useStore } from 'react-redux';
import { perpsAction } from '~/components/UI/Perps';
import { predictAction } from '~/components/UI/Predict';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { openExplore } from '~/util/navigation/openExplore';
import { type DiscoveryPillId, HOMESCREEN_PILL_SOURCE as source } from './pills';

/** Returns a function that opens the area of a pill. */
export function useHomepageDiscoveryPillsNavigation(): (pillId: DiscoveryPillId) => void {
  const { navigate } = useNavigation<NavigationReference>();
  // Takes the store rather than a selected value, so the state is read at the moment of the press
  // and its changes cause no render here.
  const store = useStore<RootState>();
  return useMemo(() => {
    // The Record type demands an entry for each id, so the lookup below can't miss.
    const ways: Record<DiscoveryPillId, () => void> = {
      perpetuals: () => perpsAction.open(navigate, store.getState()),
      predictions: () => predictAction.open(navigate, store.getState()),
      stocks: () => openExplore(navigate, { tab: 'rwas', source }),
      crypto: () => openExplore(navigate, { tab: 'crypto', source }),
    };
    return (pillId) => ways[pillId]();
  }, [navigate, store]);
}
