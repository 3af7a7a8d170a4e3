import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';

/** The name of a wallet above its accounts. */
export function AccountListHeader({ title }: { title: string }) {
  return (
    <Text
      variant={TextVariant.BodySm}
      fontWeight={FontWeight.Medium}
      color={TextColor.TextAlternative}
      accessibilityRole="header"
      numberOfLines={1}
      twClassName="pb-2 pt-6"
    >
      {title}
    </Text>
  );
}
