import type { IconName } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { TextKey } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { type NavigationDetails, navigateWithDetails } from '~/util/navigation/navUtils';

/** A line or tile of the menu, or a line of the settings index. */
export type Destination = {
  label: TextKey;
  description?: TextKey;
  iconName: IconName;
  target: NavigationDetails;
  /** Leads there itself, where something has to be found out before. */
  open?: () => void;
  /** The target lies below the menu, which closes. */
  isBelow?: boolean;
  testID: string;
  /** Always there when absent. */
  selectIsVisible?: (state: RootState) => boolean;
  /** For what the store does not know. */
  useIsVisible?: () => boolean;
  /** Stands quietly at the end, such as the number of contacts. */
  selectValue?: (state: RootState) => string | number | undefined;
};

export const selectIsOffered = (state: RootState, { selectIsVisible }: Destination) => selectIsVisible?.(state) ?? true;

const useAlways = () => true;

/** Whether a destination is there for this user, its value, and the way to it. */
export function useDestination(destination: Destination) {
  const { target, open, isBelow, selectValue, useIsVisible = useAlways } = destination;
  const navigation = useNavigation();
  const isOffered = useSelector((state: RootState) => selectIsOffered(state, destination));
  const value = useSelector((state: RootState) => selectValue?.(state));
  const isVisible = useIsVisible();
  return {
    isShown: isOffered && isVisible,
    value: value ? String(value) : undefined,
    press: open ?? (() => navigateWithDetails(navigation, target, isBelow ? { pop: true } : undefined)),
  };
}
