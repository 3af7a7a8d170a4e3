import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback } from 'react';

/** Waits for the navigation to the home to end before anything opens above it. */
const NAVIGATION_PARAMS_DELAY_MS = 200;

type HomeParams = { shouldSelectPerpsTab?: boolean; initialTab?: string; openNetworkSelector?: boolean };

export type HomeDeepLinkEffects = {
  isPerpsEnabled?: boolean;
  onPerpsTabSelected?: () => void;
  onNetworkSelectorSelected: () => void;
  navigation: { setParams?(params: object): void };
};

/** Carries out what a link requested of the home, once. The parameters are cleared afterwards. */
export function useHomeDeepLinkEffects({
  isPerpsEnabled,
  onPerpsTabSelected,
  onNetworkSelectorSelected,
  navigation,
}: HomeDeepLinkEffects): void {
  const params: HomeParams | undefined = useRoute().params;

  useFocusEffect(
    useCallback(() => {
      if (!params) return;
      const wantsPerps = isPerpsEnabled && (params.shouldSelectPerpsTab || params.initialTab === 'perps');
      const act = wantsPerps ? onPerpsTabSelected : params.openNetworkSelector && onNetworkSelectorSelected;
      if (!act) return;
      const timer = setTimeout(() => {
        act();
        navigation.setParams?.(Object.fromEntries(Object.keys(params).map((key) => [key, null])));
      }, NAVIGATION_PARAMS_DELAY_MS);
      return () => clearTimeout(timer);
    }, [params, isPerpsEnabled, onPerpsTabSelected, onNetworkSelectorSelected, navigation]),
  );
}
