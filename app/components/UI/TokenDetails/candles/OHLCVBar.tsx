import type { Candle } from '@nembra/api-platform-client';
import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { formatSignedPercent, getSignedPercentColor } from '~/util/assets';
import { formatMarketDetails } from '../facts/formatMarketDetails';
import { formatTokenPrice, NO_FIGURE } from '../price/formatTokenPrice';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';

type LabelValueProps = { label: string; value: string; valueColor?: TextColor };

/** The prices and volume of one candle. */
export function OHLCVBar({ candle, currency }: { candle: Candle | undefined; currency: string }) {
  const tw = useTailwind();
  const price = (value: number | undefined) => (value === undefined ? NO_FIGURE : formatTokenPrice(value, currency));
  const percent = candle ? (candle.close / candle.open - 1) * 100 : 0;
  return (
    <View style={tw('flex-row justify-between gap-3')} testID={ids.CANDLE_BAR}>
      <Column
        rows={[
          { label: strings('advanced_chart.open'), value: price(candle?.open) },
          { label: strings('advanced_chart.close'), value: price(candle?.close) },
        ]}
      />
      <Column
        rows={[
          { label: strings('advanced_chart.high'), value: price(candle?.high) },
          { label: strings('advanced_chart.low'), value: price(candle?.low) },
        ]}
      />
      <Column
        rows={[
          { label: strings('advanced_chart.volume'), value: formatOhlcvVolumeDisplay(candle?.volume, currency) },
          {
            label: strings('advanced_chart.change'),
            value: candle ? formatSignedPercent(percent, locale) : NO_FIGURE,
            valueColor: getSignedPercentColor(percent),
          },
        ]}
      />
    </View>
  );
}

/** Abbreviated, such as "€1.2M". */
export function formatOhlcvVolumeDisplay(volume: number | undefined, currency: string): string {
  const texts = formatMarketDetails(
    { totalVolume: volume },
    { locale, currentCurrency: currency, needsConversion: false },
  );
  return texts.totalVolume ?? NO_FIGURE;
}

function Column({ rows }: { rows: LabelValueProps[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('min-w-0 shrink gap-1')}>
      {rows.map((row) => (
        <LabelValue key={row.label} {...row} />
      ))}
    </View>
  );
}

function LabelValue({ label, value, valueColor }: LabelValueProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-baseline gap-1')}>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <Text
        variant={TextVariant.BodyXs}
        fontWeight={FontWeight.Medium}
        color={valueColor}
        numberOfLines={1}
        twClassName="shrink"
      >
        {value}
      </Text>
    </View>
  );
}
