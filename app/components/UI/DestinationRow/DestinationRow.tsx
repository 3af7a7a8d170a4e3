/*
 * Draws one destination as a list row. `useDestination` decides whether the row is shown, which
 * value it carries and what a press does, while the component translates the texts and picks a
 * one-line or two-line layout.
 */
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

/**
 * Without a line limit, long translated text can wrap instead of being cut.
 */
const WHOLE = { numberOfLines: undefined };

export function DestinationRow(destination: Destination) {
  const { label, description, iconName, testID } = destination;
  const { isShown, value, press } = useDestination(destination);
  if (!isShown) return null;
  return (
    <ListItem
      variant={description ? ListItemVariant.TwoLines : ListItemVariant.OneLine}
      startAccessory={<Icon name={iconName} size={IconSize.Lg} color={IconColor.IconAlternative} />}
      title={strings(label)}
      titleProps={WHOLE}
      description={description && strings(description)}
      descriptionProps={WHOLE}
      value={value}
      valueProps={{ variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative }}
      onPress={press}
      testID={testID}
    />
  );
}
