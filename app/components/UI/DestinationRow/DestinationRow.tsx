import {
  FontWeight,
  Icon,
  IconColor,
  type IconName,
  IconSize,
  ListItem,
  ListItemVariant,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings, type TextKey } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { type NavigationDetails, navigateWithDetails } from '~/util/navigation/navUtils';

/** A line of the menu or of the settings index. */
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

export function DestinationRow(destination: Destination) {
  const {
    label,
    description,
    iconName,
    target,
    open,
    isBelow,
    testID,
    selectValue,
    useIsVisible = useAlways,
  } = destination;
  const navigation = useNavigation();
  const isOffered = useSelector((state: RootState) => selectIsOffered(state, destination));
  const value = useSelector((state: RootState) => selectValue?.(state));
  const isVisible = useIsVisible();
  if (!isOffered || !isVisible) return null;
  return (
    <ListItem
      variant={description ? ListItemVariant.TwoLines : ListItemVariant.OneLine}
      startAccessory={<Icon name={iconName} size={IconSize.Lg} color={IconColor.IconAlternative} />}
      title={strings(label)}
      description={description && strings(description)}
      descriptionProps={{ numberOfLines: 2 }}
      value={value ? String(value) : undefined}
      valueProps={{ variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative }}
      onPress={open ?? (() => navigateWithDetails(navigation, target, isBelow ? { pop: true } : undefined))}
      testID={testID}
    />
  );
}
