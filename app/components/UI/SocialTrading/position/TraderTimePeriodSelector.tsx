/*
 * Shows the chart periods as a row of equally wide buttons that act as one radio group. The
 * selection lives in the caller: a press only reports the period, and the highlight moves when a
 * new activeTimePeriod comes back.
 */
import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { type ChartPeriod, TIME_PERIODS } from './chartRules';

type SelectorProps = {
  /**
   * Each period is used as a React key, so the list must not contain duplicates.
   */
  timePeriods?: readonly ChartPeriod[];
  activeTimePeriod: ChartPeriod;
  /**
   * Also called when the active period is pressed again, so the handler has to tolerate a repeated
   * value.
   */
  onSelectPeriod: (period: ChartPeriod) => void;
};

export function TraderTimePeriodSelector({
  timePeriods = TIME_PERIODS,
  activeTimePeriod,
  onSelectPeriod,
}: SelectorProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row')} accessibilityRole="radiogroup">
      {timePeriods.map((period) => (
        <TimePeriodButton
          key={period}
          label={strings(`social_leaderboard.trader_position.period.${period}`)}
          name={strings(`social_leaderboard.trader_position.period_name.${period}`)}
          isActive={period === activeTimePeriod}
          onPress={() => onSelectPeriod(period)}
        />
      ))}
    </View>
  );
}

/**
 * The label is the visible text, and the name is what a screen reader speaks in its place.
 */
type ButtonProps = { label: string; name: string; isActive: boolean; onPress: () => void };

function TimePeriodButton({ label, name, isActive, onPress }: ButtonProps) {
  const tw = useTailwind();
  return (
    <Touchable
      accessibilityRole="radio"
      aria-checked={isActive}
      accessibilityLabel={name}
      onPress={onPress}
      drawnSize={32}
      style={tw('min-h-8 flex-1 items-center justify-center rounded-lg', isActive && 'bg-muted')}
    >
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={isActive ? TextColor.TextDefault : TextColor.TextAlternative}
      >
        {label}
      </Text>
    </Touchable>
  );
}
