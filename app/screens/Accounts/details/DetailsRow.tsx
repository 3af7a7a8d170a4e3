import {
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  SelectableRow,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';

export type DetailsRowProps = {
  label: string;
  value?: string;
  isAddress?: boolean;
  onPress: () => void;
  testID?: string;
};

/** One fact of an account, and the way to more of it. A long value gives way to its label. */
export function DetailsRow({ label, value, isAddress, ...props }: DetailsRowProps) {
  const tw = useTailwind();
  return (
    <SelectableRow {...props} style={tw('min-h-14 flex-row items-center gap-2 py-2')}>
      <Text fontWeight={FontWeight.Medium} twClassName="shrink pr-4">
        {label}
      </Text>
      <Text
        color={TextColor.TextAlternative}
        fontFamily={isAddress ? FontFamily.Mono : undefined}
        numberOfLines={1}
        twClassName="flex-1 text-right"
      >
        {value}
      </Text>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </SelectableRow>
  );
}
