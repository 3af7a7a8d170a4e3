import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { abbreviateNumber } from '~/util/amounts';
import { formatPerpsPrice } from '~/util/perps';
import { PerpsChartSelectorsIDs as ids } from '../testIds';
import type { CrosshairBar } from './PerpsAdvancedChart';

/** The values of one candle, with their names below. */
export function PerpsOHLCVBar({ bar }: { bar: CrosshairBar }) {
  const tw = useTailwind();
  const columns = [
    { label: strings('advanced_chart.open'), value: formatPerpsPrice(bar.open) },
    { label: strings('advanced_chart.high'), value: formatPerpsPrice(bar.high) },
    { label: strings('advanced_chart.low'), value: formatPerpsPrice(bar.low) },
    { label: strings('advanced_chart.close'), value: formatPerpsPrice(bar.close) },
    ...(bar.volume === undefined
      ? []
      : [{ label: strings('advanced_chart.volume'), value: abbreviateNumber(Number(bar.volume)) }]),
  ];
  return (
    <View style={tw('flex-row flex-wrap justify-between gap-x-2')} testID={ids.OHLCV_BAR}>
      {columns.map(({ label, value }) => (
        <View key={label}>
          <Text variant={TextVariant.BodyXs} fontWeight={FontWeight.Bold} numberOfLines={1}>
            {value}
          </Text>
          <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}
