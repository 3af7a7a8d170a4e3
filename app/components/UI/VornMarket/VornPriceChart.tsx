import {
  FontWeight,
  ScaleRuler,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { useSelector } from 'react-redux';
import { formatTokenPrice } from '~/components/UI/TokenDetails';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import { locale, strings } from '~/locales/i18n';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { withDecimalMark } from '~/util/amounts';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { getVornMarketPriceCandles, getVornMarketPriceHistory } from '~/util/vorn';
import { formatVornDisplayDate, VORN_DISPLAY_TIME_ZONE } from '~/util/vorn/display-time';
import { VornMarketSelectorsIDs as IDs } from './testIds';
import {
  CHART,
  getVornChartCoordinates,
  listDailyPrices,
  normalizeVornPriceCandles,
  normalizeVornPricePoints,
  type VornPricePoint,
} from './vornChart';

const DAYS = 30;
const FRESH_MS = 300_000;

/** The price of VORN over the last month. */
export function VornPriceChart() {
  return (
    <CollapsibleSection label={strings('ecosystem.price.title')} testID={IDs.PRICE}>
      <Chart />
    </CollapsibleSection>
  );
}

function Chart() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const write = usePriceFormatter();
  const [isListed, setIsListed] = useState(false);
  const { data: points } = useQuery({
    queryKey: ['vorn', 'price-chart'],
    queryFn: loadPrices,
    staleTime: FRESH_MS,
  });
  if (!points) return <Skeleton height={CHART.height} />;
  if (points.length === 0) {
    return <Text color={TextColor.TextAlternative}>{strings('ecosystem.price.none')}</Text>;
  }
  const places = getVornChartCoordinates(points);
  const last = places.at(-1);
  const accent = colors['primary-default'];
  const [low, high] = [Math.min(...places.map(({ price }) => price)), Math.max(...places.map(({ price }) => price))];
  const days = listDailyPrices(points, formatVornDisplayDate);
  return (
    <View style={tw('gap-3')}>
      <View style={tw('flex-row justify-between')}>
        <Text variant={TextVariant.SectionHeading}>{last ? write(last.price) : ''}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('ecosystem.price.range', { low: write(low), high: write(high) })}
        </Text>
      </View>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={strings('ecosystem.price.range', { low: write(low), high: write(high) })}
        style={{ aspectRatio: CHART.width / CHART.height }}
        testID={IDs.CHART}
      >
        <Svg width="100%" height="100%" viewBox={`0 0 ${CHART.width} ${CHART.height}`} fill="none">
          <Path
            d={`M${places.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`}
            stroke={accent}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
          {last ? (
            <>
              <Circle cx={last.x} cy={last.y} r={8} fill={accent} opacity={0.18} />
              <Circle cx={last.x} cy={last.y} r={4} fill={accent} />
            </>
          ) : null}
        </Svg>
      </View>
      <ScaleRuler labels={getLabels(points)} />
      {days.length > 0 ? (
        <TextButton onPress={() => setIsListed(!isListed)} testID={IDs.DAILY_PRICES}>
          {strings(isListed ? 'ecosystem.price.hide_days' : 'ecosystem.price.show_days')}
        </TextButton>
      ) : null}
      {isListed ? days.map((point) => <DailyPriceRow key={point.timestamp} {...point} />) : null}
    </View>
  );
}

function DailyPriceRow({ timestamp, price }: Pick<VornPricePoint, 'timestamp' | 'price'>) {
  const tw = useTailwind();
  const write = usePriceFormatter();
  return (
    <View
      style={tw('min-h-12 flex-row items-center justify-between gap-4')}
      testID={`vorn-daily-price-row-${timestamp}`}
    >
      <View style={tw('flex-1')}>
        <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.8}>
          {formatVornCalendarDate(timestamp)}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {format(timestamp, { weekday: 'long' })}
        </Text>
      </View>
      <Text fontWeight={FontWeight.Medium} numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.7}>
        {write(price)}
      </Text>
    </View>
  );
}

/** Returns a function that formats a dollar price in the user's currency, or in USDT without an exchange rate. */
function usePriceFormatter(): (price: number) => string {
  const currency = useSelector(selectCurrentCurrency);
  const rate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  return (price) =>
    rate > 0 ? formatTokenPrice(price * rate, currency) : `${withDecimalMark(locale, price.toFixed(4))} USDT`;
}

/** Uses candles if there are any, else the price history. Without either the chart is empty, which is no error. */
async function loadPrices(): Promise<VornPricePoint[]> {
  const candles = normalizeVornPriceCandles(await getVornMarketPriceCandles('VORN', DAYS).catch(() => []));
  if (candles.length > 0) return candles;
  return normalizeVornPricePoints(await getVornMarketPriceHistory('VORN', DAYS).catch(() => []));
}

function getLabels(points: readonly VornPricePoint[]) {
  const places = points.length === 1 ? [0.5] : [0.1, 0.5, 0.9];
  return places.flatMap((at) => {
    const point = points[Math.round(at * (points.length - 1))];
    return point && Number.isFinite(point.timestamp) ? [{ at, text: formatVornCalendarDate(point.timestamp) }] : [];
  });
}

const format = (time: number, options: Intl.DateTimeFormatOptions) =>
  getIntlDateTimeFormatter(locale, { ...options, timeZone: VORN_DISPLAY_TIME_ZONE }).format(time);
const formatVornCalendarDate = (time: number) => format(time, { month: 'short', day: 'numeric' });
