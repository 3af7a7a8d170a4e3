/*
 * Loads a day of hourly candles for one market and draws their closing prices as a line. The
 * request waits for the exchange connection and its result is cached per symbol, while the path is
 * worked out in each render from the cached prices and the current size.
 */
import { useThemeColors } from '@nembra/design-system';
import { CandlePeriod } from '@nembra/perps-controller';
import { useQuery } from '@tanstack/react-query';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { getPerpsController } from '~/core/Perps';
import { toChartCandles } from '../chart/useMarketCandles';
import { usePerpsConnectionState } from '../hooks/usePerpsConnectionState';

const HOURS = 24;
/**
 * Cached prices count as fresh for ten minutes, so a tile that mounts again within that time
 * causes no new request.
 */
const STALE_MS = 10 * 60_000;

/** A small chart of the price since yesterday. Empty until the data has loaded. */
export function HomepageSparkline({ symbol, isRising, width, height }: SparklineProps) {
  const colors = useThemeColors();
  // The home appears before the exchange is connected, and a request would fail until then.
  const { isInitialized } = usePerpsConnectionState();
  const { data: prices = [] } = useQuery({
    queryKey: ['perps', 'homepageSparkline', symbol],
    queryFn: async () => {
      const data = await getPerpsController()?.fetchHistoricalCandles({
        symbol,
        interval: CandlePeriod.OneHour,
        limit: HOURS,
      });
      // Without a controller the data is undefined and is passed on as null. Just the closing
      // prices are cached, as the line needs nothing else.
      return toChartCandles(data ?? null).map(({ close }) => close);
    },
    enabled: isInitialized,
    staleTime: STALE_MS,
  });
  // The box has its full size from the start, so the card does not jump when the line appears. A
  // line needs at least two prices.
  return (
    <View aria-hidden style={{ width, height, overflow: 'hidden' }}>
      {prices.length > 1 ? (
        <Svg width={width} height={height}>
          <Path
            d={toSparklinePath(prices, { width, height })}
            fill="none"
            stroke={colors[isRising ? 'success-default' : 'error-default']}
            strokeWidth={1.5}
            strokeLinejoin="round"
          />
        </Svg>
      ) : null}
    </View>
  );
}

type SparklineProps = { symbol: string; isRising: boolean; width: number; height: number };

export function toSparklinePath(
  prices: readonly number[],
  { width, height }: { width: number; height: number },
): string {
  const [low, high] = [Math.min(...prices), Math.max(...prices)];
  // Leaves 2 units free above and below, so the stroke is not clipped at the highest and lowest
  // price.
  const room = height - 4;
  return prices
    .map((price, index) => {
      // Needs two or more prices, since a single one would divide 0 by 0. The caller checks this.
      const x = (index / (prices.length - 1)) * width;
      // The y axis points down, hence the 1 minus. With height 28, prices 10, 20 and 15 land at
      // 26, 2 and 14. Equal prices would divide by zero, so they get a flat line at 14.
      const y = 2 + (high > low ? (1 - (price - low) / (high - low)) * room : room / 2);
      return `${index === 0 ? 'M' : 'L'}${x.toFixed(1)} ${y.toFixed(1)}`;
    })
    .join('');
}
