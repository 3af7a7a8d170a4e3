/*
 * Lays out a pressable row with a label, an optional value and an arrow. Normally the value sits
 * to the right on one line and is cut when space runs out; with enlarged text it moves below the
 * label and may wrap.
 */
import {
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  SelectableRow,
  Text,
  TextColor,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';

export type DetailsRowProps = {
  label: string;
  /**
   * An empty string is treated like a missing value. A count must come as text: "0" is displayed,
   * while a numeric 0 would count as absent.
   */
  value?: string;
  /**
   * Sets the value in a monospaced font.
   */
  isAddress?: boolean;
  onPress: () => void;
  testID?: string;
};

/** One detail of an account, with a link to more. A long value is shortened before its label is. */
export function DetailsRow({ label, value, isAddress, ...props }: DetailsRowProps) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  return (
    <SelectableRow {...props} style={tw('min-h-14 flex-row items-center gap-2 py-2')}>
      <View style={tw('flex-1', !isStacked && 'flex-row items-center gap-6')}>
        <Text fontWeight={FontWeight.Medium} twClassName="shrink">
          {label}
        </Text>
        {value ? (
          <Text
            color={TextColor.TextAlternative}
            fontFamily={isAddress ? FontFamily.Mono : undefined}
            numberOfLines={isStacked ? undefined : 1}
            twClassName={isStacked ? '' : 'flex-1 text-right'}
          >
            {value}
          </Text>
        ) : null}
      </View>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </SelectableRow>
  );
}
