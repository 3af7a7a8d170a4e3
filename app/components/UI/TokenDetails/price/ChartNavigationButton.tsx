import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { TOKEN_OVERVIEW_TIME_RANGE_ROW_HEIGHT } from '~/components/UI/Tokens';

export type ChartNavigationButtonProps = {
  label: string;
  accessibilityLabel: string;
  selected: boolean;
  selectedColor?: string;
  onPress: () => void;
  testID?: string;
};

/** Button for one of the periods below a chart. */
export function ChartNavigationButton({ label, selected, selectedColor, ...props }: ChartNavigationButtonProps) {
  const tw = useTailwind();
  return (
    <Touchable
      {...props}
      accessibilityRole="radio"
      aria-checked={selected}
      drawnSize={TOKEN_OVERVIEW_TIME_RANGE_ROW_HEIGHT}
      style={[
        tw('flex-1 items-center justify-center rounded-lg py-2', selected && 'bg-muted'),
        { minHeight: TOKEN_OVERVIEW_TIME_RANGE_ROW_HEIGHT },
        selected && selectedColor ? { backgroundColor: selectedColor } : null,
      ]}
      pressedStyle={tw('bg-muted')}
    >
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={selected ? TextColor.TextDefault : TextColor.TextAlternative}
      >
        {label}
      </Text>
    </Touchable>
  );
}
