import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { sliceSources } from './sliceSources';
import type { SliceKey } from './slices';

/** Returns the press handler of a slice's row. Undefined for a slice without a screen. */
export function useHomepageBalanceBreakdownNavigation(): (slice: SliceKey) => (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  return (slice) => {
    const open = sliceSources.find(slice)?.open;
    return open && (() => open(navigate));
  };
}
