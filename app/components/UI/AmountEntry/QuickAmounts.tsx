import { FontWeight, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { AmountEntrySelectorsIDs } from './testIds';
import { useKeyHeights } from './useKeyHeights';

export type QuickAmount = {
  label: string;
  /** Without a handler the button is disabled. */
  onPress?(): void;
  isSelected?: boolean;
  testID?: string;
};

/** A row of buttons that enter an amount with one press: a percentage of a balance, or a round sum. */
export function QuickAmounts({ amounts }: { amounts: readonly QuickAmount[] }) {
  const tw = useTailwind();
  const { quickAmount: height } = useKeyHeights();
  return (
    <View style={tw('flex-row gap-1')}>
      {amounts.map(({ label, onPress, isSelected, testID }, index) => (
        <Touchable
          // biome-ignore lint/suspicious/noArrayIndexKey: the list has a fixed order, and two amounts can be equal.
          key={index}
          testID={testID}
          isDisabled={!onPress}
          aria-selected={isSelected}
          onPress={() => onPress?.()}
          drawnSize={height}
          style={[
            tw(
              'flex-1 items-center justify-center rounded-xl',
              isSelected ? 'bg-primary-muted' : 'bg-muted',
              !onPress && 'opacity-50',
            ),
            { height },
          ]}
          pressedStyle={tw('bg-muted-pressed')}
        >
          <Text
            fontWeight={FontWeight.Medium}
            color={isSelected ? TextColor.PrimaryDefault : TextColor.TextDefault}
            maxFontSizeMultiplier={1.5}
          >
            {label}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

/**
 * Percentages of a balance; 100 is labelled "Max". Without `onPercent`, for example while the balance is unknown, all
 * buttons are disabled.
 */
export function percentAmounts(onPercent?: (percent: number) => void, percents = [25, 50, 75, 100]): QuickAmount[] {
  return percents.map((percent) => ({
    label: percent === 100 ? strings('amount_entry.max') : strings('amount_entry.percent', { percent }),
    onPress: onPercent && (() => onPercent(percent)),
    testID: AmountEntrySelectorsIDs.percent(percent),
  }));
}
