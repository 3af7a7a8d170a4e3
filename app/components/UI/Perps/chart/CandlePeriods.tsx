/*
 * Lets the user pick a candle period in two ways: from a short row of common periods, or from a
 * sheet with all of them. The selected period belongs to the caller; the state kept here is
 * whether the sheet is open, and both ways report through the same onChange. The last button of
 * the row opens the sheet, and picking a period there reports it and then closes the sheet.
 * Opening the sheet also sends an analytics event.
 */
import {
  type BottomSheetRef,
  FilterButton,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { CandlePeriod, PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { PerpsChartSelectorsIDs as ids } from '../testIds';

const { FiveMinutes, FifteenMinutes, OneHour, FourHours, OneDay } = CandlePeriod;
/**
 * Shown in this order. A period left out here can still be chosen in the sheet, and the row then
 * shows it on its last button.
 */
const COMMON: readonly CandlePeriod[] = [FiveMinutes, FifteenMinutes, OneHour, FourHours, OneDay];

/**
 * Names for screen readers; the visible text is the period's code itself. The check against
 * CandlePeriod makes a missing period a type error. The codes 1m and 1M differ in case alone.
 */
const NAMES = {
  '1m': 'perps.chart.periods.one_minute',
  '3m': 'perps.chart.periods.three_minutes',
  '5m': 'perps.chart.periods.five_minutes',
  '15m': 'perps.chart.periods.fifteen_minutes',
  '30m': 'perps.chart.periods.thirty_minutes',
  '1h': 'perps.chart.periods.one_hour',
  '2h': 'perps.chart.periods.two_hours',
  '4h': 'perps.chart.periods.four_hours',
  '8h': 'perps.chart.periods.eight_hours',
  '12h': 'perps.chart.periods.twelve_hours',
  '1d': 'perps.chart.periods.one_day',
  '3d': 'perps.chart.periods.three_days',
  '1w': 'perps.chart.periods.one_week',
  '1M': 'perps.chart.periods.one_month',
} as const satisfies Record<CandlePeriod, string>;

export type PerpsCandlePeriodsProps = {
  asset: string;
  selectedPeriod: CandlePeriod;
  /**
   * The caller has to pass the new period back as selectedPeriod, or the highlight stays where it
   * was.
   */
  onChange: (period: CandlePeriod) => void;
  /** Only for the row, as the sheet fills the screen. */
  style: StyleProp<ViewStyle>;
};

/** The row of candle periods under a chart, and the sheet with all periods. */
export function PerpsCandlePeriods({ asset, selectedPeriod, onChange, style }: PerpsCandlePeriodsProps) {
  // Kept above both children, because the row opens the sheet and the sheet reports when it
  // closes.
  const [isChoosing, setChoosing] = useState(false);
  return (
    <>
      <View style={style}>
        <PerpsCandlePeriodSelector
          selectedPeriod={selectedPeriod}
          onChange={onChange}
          onMore={() => setChoosing(true)}
        />
      </View>
      <PerpsCandlePeriodBottomSheet
        isVisible={isChoosing}
        asset={asset}
        selectedPeriod={selectedPeriod}
        onChange={onChange}
        onClose={() => setChoosing(false)}
      />
    </>
  );
}

type PerpsCandlePeriodSelectorProps = {
  selectedPeriod: CandlePeriod;
  onChange: (period: CandlePeriod) => void;
  onMore: () => void;
};

/** The most used periods, and a button for the others. */
function PerpsCandlePeriodSelector({ selectedPeriod, onChange, onMore }: PerpsCandlePeriodSelectorProps) {
  const tw = useTailwind();
  // With 1w selected, none of the period buttons in the row is filled, so the last button takes
  // over: it is filled and shows 1w in place of its usual label.
  const isCommon = COMMON.includes(selectedPeriod);
  return (
    <View style={tw('flex-row flex-wrap justify-between')}>
      {COMMON.map((period) => (
        <PeriodButton
          key={period}
          period={period}
          isSelected={period === selectedPeriod}
          onPress={() => onChange(period)}
          testID={`${ids.PERIOD}${period}`}
        />
      ))}
      <FilterButton
        variant={isCommon ? 'bare' : 'filled'}
        onPress={onMore}
        accessibilityLabel={strings('perps.chart.more_periods')}
        endAccessory={<Icon name="ArrowDown" size={IconSize.Sm} color="icon-alternative" />}
        textProps={{ color: isCommon ? TextColor.TextAlternative : TextColor.TextDefault }}
        testID={ids.MORE_PERIODS}
      >
        {isCommon ? strings('perps.chart.more') : selectedPeriod}
      </FilterButton>
    </View>
  );
}

type PeriodButtonProps = { period: CandlePeriod; isSelected: boolean; onPress: () => void; testID: string };

function PeriodButton({ period, isSelected, onPress, testID }: PeriodButtonProps) {
  return (
    <FilterButton
      variant={isSelected ? 'filled' : 'bare'}
      aria-pressed={isSelected}
      onPress={onPress}
      accessibilityLabel={strings(NAMES[period])}
      textProps={{ color: isSelected ? TextColor.TextDefault : TextColor.TextAlternative }}
      testID={testID}
    >
      {period}
    </FilterButton>
  );
}

/**
 * endsWith is case-sensitive, so 1M doesn't land among the minutes but joins days and weeks in the
 * last group. A new period with another ending would appear in no group.
 */
const GROUPS = [
  { label: 'perps.chart.minutes', periods: Object.values(CandlePeriod).filter((period) => period.endsWith('m')) },
  { label: 'perps.chart.hours', periods: Object.values(CandlePeriod).filter((period) => period.endsWith('h')) },
  { label: 'perps.chart.days', periods: Object.values(CandlePeriod).filter((period) => /[dwM]$/.test(period)) },
] as const;

type PerpsCandlePeriodBottomSheetProps = {
  isVisible: boolean;
  asset: string;
  selectedPeriod: CandlePeriod;
  onChange: (period: CandlePeriod) => void;
  onClose: () => void;
};

/** All candle periods. */
function PerpsCandlePeriodBottomSheet({
  isVisible,
  asset,
  selectedPeriod,
  onChange,
  onClose,
}: PerpsCandlePeriodBottomSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const { track } = usePerpsAnalyticsTracker();
  // Reads the latest asset and period without making the effect depend on them, so picking another
  // period while the sheet is open doesn't send the event again.
  const report = useEffectEvent(() =>
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.CANDLE_PERIOD_VIEWED,
      [PERPS_EVENT_PROPERTY.ASSET]: asset,
      [PERPS_EVENT_PROPERTY.CANDLE_PERIOD]: selectedPeriod,
      [PERPS_EVENT_PROPERTY.SOURCE]: PERPS_EVENT_VALUE.SOURCE.PERP_ASSET_SCREEN,
    }),
  );
  // The component stays mounted while the sheet is closed, so the effect has to watch isVisible to
  // run at each opening.
  useEffect(() => {
    if (isVisible) report();
  }, [isVisible]);
  // This return must stay below the hooks, which React needs to call in the same order on each
  // render.
  if (!isVisible) return null;

  // Closing goes through the sheet's ref, because setting isVisible to false here would remove the
  // sheet at once. The parent's state follows through onClose, which is handed to the sheet.
  const choose = (period: CandlePeriod) => {
    onChange(period);
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet ref={sheet} title={strings('perps.chart.more_periods')} onClose={onClose} testID={ids.PERIOD_SHEET}>
      {GROUPS.map(({ label, periods }) => (
        <View key={label} style={tw('gap-2 pb-5')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(label)}
          </Text>
          <View style={tw('flex-row flex-wrap gap-2')}>
            {periods.map((period) => (
              <FilterButton
                key={period}
                isSelected={period === selectedPeriod}
                accessibilityLabel={strings(NAMES[period])}
                onPress={() => choose(period)}
                testID={`${ids.PERIOD_SHEET_OPTION}${period}`}
              >
                {period}
              </FilterButton>
            ))}
          </View>
        </View>
      ))}
    </TitledSheet>
  );
}
