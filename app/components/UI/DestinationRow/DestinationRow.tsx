import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  ListItem,
  ListItemVariant,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { type Destination, useDestination } from './useDestination';

export function DestinationRow(destination: Destination) {
  const { label, description, iconName, testID } = destination;
  const { isShown, value, press } = useDestination(destination);
  if (!isShown) return null;
  return (
    <ListItem
      variant={description ? ListItemVariant.TwoLines : ListItemVariant.OneLine}
      startAccessory={<Icon name={iconName} size={IconSize.Lg} color={IconColor.IconAlternative} />}
      title={strings(label)}
      description={description && strings(description)}
      descriptionProps={{ numberOfLines: 2 }}
      value={value}
      valueProps={{ variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative }}
      onPress={press}
      testID={testID}
    />
  );
}
