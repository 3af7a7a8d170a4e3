import type { IconName } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { TextKey } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { type NavigationDetails, navigateWithDetails } from '~/util/navigation/navUtils';

/** A row or tile of the menu, or a row of the settings index. */
export type Destination = {
  label: TextKey;
  description?: TextKey;
  iconName: IconName;
  target: NavigationDetails;
  /** Opens the destination itself, when something must be checked first. */
  open?: () => void;
  /** The target is below the menu, which then closes. */
  isBelow?: boolean;
  testID: string;
  /** Without it the destination is always visible. */
  selectIsVisible?: (state: RootState) => boolean;
  /** For conditions that are not in the store. */
  useIsVisible?: () => boolean;
  /** Muted text at the end of the row, such as the number of contacts. */
  selectValue?: (state: RootState) => string | number | undefined;
};

export const selectIsOffered = (state: RootState, { selectIsVisible }: Destination) => selectIsVisible?.(state) ?? true;

const useAlways = () => true;

/** A destination's visibility for this user, its value, and its press handler. */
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
