import { Icon, IconColor, IconSize, ListItem, type ListItemProps, Text, TextColor } from '@nembra/design-system';

export type DetailsRowProps = Pick<ListItemProps, 'onPress' | 'testID'> & {
  label: string;
  value?: string;
  isAddress?: boolean;
};

/** One fact of an account, and the way to more of it. */
export function DetailsRow({ label, value, isAddress, ...props }: DetailsRowProps) {
  return (
    <ListItem
      {...props}
      variant="one-line"
      accessoryGap={2}
      startAccessory={<Text fontWeight="medium">{label}</Text>}
      // In the title's place, where a long name gives way.
      title={value ?? ' '}
      titleProps={{
        color: TextColor.TextAlternative,
        fontWeight: 'regular',
        fontFamily: isAddress ? 'mono' : undefined,
        twClassName: 'grow text-right',
      }}
      endAccessory={<Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />}
    />
  );
}
