/*
 * Draws the order book as two stepped curves, with bids running left and asks running right from
 * the best prices. The levels kept by keepNearLevels set the price range and the largest total,
 * from which toX and toY map prices and totals to chart coordinates. drawSteps turns each side
 * into a path, used once as a filled area and once as a line. The lowest and highest prices also
 * serve as the texts under the chart and in its accessibility label.
 */
import { Text, TextColor, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import type { PerpsOrderBookLevel } from '@nembra/perps-controller';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useComponentSize } from '~/component-library/hooks';
import { strings } from '~/locales/i18n';
import { PerpsOrderBookSelectorsIDs as ids } from '../testIds';
import { formatOrderBookPrice, type GroupedBook, keepNearLevels, type OrderBookPriceFormat } from './orderBookGrouping';

/**
 * Shared by the container, the Svg and toY, so path units match layout units.
 */
const HEIGHT = 140;
const AREA_OPACITY = 0.15;

/** The total size of bids down to each price, and of asks up to each price, near the current price. */
export function PerpsOrderBookDepthChart({ book, format }: { book: GroupedBook; format: OrderBookPriceFormat | null }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const { bids, asks, maxTotal } = keepNearLevels(book);
  // Zero until the container has been measured, and the Svg is left out until then.
  const width = size?.width ?? 0;
  // Both sides are ordered from the best price outward, so the last bid is the lowest price and
  // the last ask the highest. If one side is empty, the best price of the other marks that end.
  const [lowest, highest] = [Number((bids.at(-1) ?? asks[0])?.price), Number((asks.at(-1) ?? bids[0])?.price)];
  // Leaves space for the outermost level of each side.
  const margin = (highest - lowest) / (bids.length + asks.length || 1);
  // The margin counts twice, once per edge. With bids 100, 99, 98 and asks 101, 102, 103, the
  // margin is 5 / 6 and the span about 6.67, so at a width of 400 price 98 lands at x = 50 and 103
  // at x = 350.
  const span = highest - lowest + 2 * margin;
  // A single price gives a span of 0 and an empty book gives NaN; both fail the test, which avoids
  // a division by zero.
  const toX = (price: number) => (span > 0 ? ((price - lowest + margin) / span) * width : 0);
  // SVG y grows downward, so a total of 0 lies at 140 and the largest at 8. Those 8 units keep the
  // top stroke from being clipped by the container.
  const toY = (total: number) => HEIGHT - (maxTotal > 0 ? (total / maxTotal) * (HEIGHT - 8) : 0);
  const sides = [
    { key: 'bids', levels: bids, end: 0, color: colors['success-default'], label: strings('perps.order_book.bids') },
    { key: 'asks', levels: asks, end: width, color: colors['error-default'], label: strings('perps.order_book.asks') },
  ] as const;
  const extremes = { low: formatOrderBookPrice(lowest, format), high: formatOrderBookPrice(highest, format) };
  return (
    <View style={tw('gap-2 py-4')} testID={ids.DEPTH_CHART}>
      <View
        onLayout={onLayout}
        style={[tw('w-full overflow-hidden rounded-lg'), { height: HEIGHT }]}
        accessible
        accessibilityRole="image"
        accessibilityLabel={strings('perps.order_book.depth_summary', extremes)}
      >
        {width > 0 ? (
          <Svg width={width} height={HEIGHT} fill="none">
            {sides.map(({ key, levels, end, color }) => {
              // The area drops from the chart's edge to the baseline and closes at the path's
              // start. An empty side must be skipped here, as the added commands would have no
              // starting point.
              const line = drawSteps(levels, toX, toY, end);
              return line ? (
                <Path key={`${key}-area`} d={`${line} V${HEIGHT} Z`} fill={color} opacity={AREA_OPACITY} />
              ) : null;
            })}
            {sides.map(({ key, levels, end, color }) => (
              <Path key={key} d={drawSteps(levels, toX, toY, end)} stroke={color} strokeWidth={2} />
            ))}
          </Svg>
        ) : null}
      </View>
      <View style={tw('flex-row justify-between')}>
        {[extremes.low, extremes.high].map((text) => (
          <Text key={text} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {text}
          </Text>
        ))}
      </View>
      <View style={tw('flex-row justify-center gap-6')}>
        {sides.map(({ key, color, label }) => (
          <View key={key} style={tw('flex-row items-center gap-2')}>
            <View style={[tw('h-2 w-2 rounded-full'), { backgroundColor: color }]} />
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {label}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/** Draws a step for each level from the best price outward, then a line to the chart's edge. */
function drawSteps(
  levels: readonly PerpsOrderBookLevel[],
  toX: (price: number) => number,
  toY: (total: number) => number,
  end: number,
): string {
  const [best] = levels;
  if (!best) return '';
  // Moving sideways before rising keeps the previous total up to the next price. Bids of 100 and
  // 99 with totals 2 and 5 stay at 2 between the two prices and rise to 5 at 99.
  const steps = levels.map(({ price, total }) => `H${toX(Number(price))} V${toY(Number(total))}`);
  return `M${toX(Number(best.price))} ${toY(0)} ${steps.join(' ')} H${end}`;
}
