/*
 * Presets the text style of a list heading; the props are spread last, so a caller can replace any
 * preset, even the role.
 */
import { FontWeight, Text, TextColor, type TextProps, TextVariant } from '@nembra/design-system';

/** The heading of a group of rows. */
export function GroupLabel(props: TextProps) {
  return (
    <Text
      variant={TextVariant.BodySm}
      fontWeight={FontWeight.Medium}
      color={TextColor.TextAlternative}
      accessibilityRole="header"
      twClassName="pb-1 pt-6"
      {...props}
    />
  );
}
