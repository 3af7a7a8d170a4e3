/*
 * Lays out the grouped book as two mirrored columns whose prices meet in the middle and whose
 * totals sit at the outer edges. Behind each row lies a bar showing how its total compares with
 * maxTotal, the one scale for both sides. A book without levels gets a short message instead.
 */
import { FontWeight, Text, TextColor, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import type { PerpsOrderBookLevel } from '@nembra/perps-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PerpsOrderBookSelectorsIDs as ids } from '../testIds';
import { type BookSide, formatOrderBookPrice, type GroupedBook, type OrderBookPriceFormat } from './orderBookGrouping';
import { writeBookSize } from './writeBookSize';

/**
 * Applies to the bar alone: the figures are its siblings, not its children, so they stay fully
 * opaque.
 */
const DEPTH_OPACITY = 0.15;
/** At a larger scale, the figures of a row would touch and read as one. */
const LARGEST_SCALE = 1.3;

/** Bids and asks side by side, with the best prices on top. */
export function PerpsOrderBookTable({
  book: { bids, asks, maxTotal },
  format,
  ticker,
}: {
  book: GroupedBook;
  format: OrderBookPriceFormat | null;
  ticker: string;
}) {
  const tw = useTailwind();
  const total = strings('perps.order_book.total', { ticker });
  const price = strings('perps.order_book.price');
  // Both sides must be empty for the message. With levels on one side only, the table is still
  // drawn and the other half stays blank.
  if (bids.length + asks.length === 0) {
    return (
      <View style={tw('items-center py-10')}>
        <Text color={TextColor.TextAlternative}>{strings('perps.order_book.empty')}</Text>
      </View>
    );
  }
  return (
    <View testID={ids.TABLE}>
      <View style={tw('min-h-10 flex-row items-center justify-between border-b border-muted')}>
        {[total, price, total].map((label, index) => (
          <Text
            // biome-ignore lint/suspicious/noArrayIndexKey: the columns have a fixed order.
            key={index}
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            maxFontSizeMultiplier={LARGEST_SCALE}
          >
            {label}
          </Text>
        ))}
      </View>
      <View style={tw('flex-row')}>
        {(
          [
            ['bid', bids],
            ['ask', asks],
          ] as const
        ).map(([side, levels]) => (
          <View key={side} style={tw('flex-1')}>
            {levels.map((level) => (
              <Row key={level.price} {...{ side, level, format, maxTotal }} />
            ))}
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * The same children serve both sides: the total comes first and the price second, and asks reverse
 * the direction so that their price is also next to the centre. The bar is anchored to that inner
 * edge and grows outward.
 */
function Row({
  side,
  level: { price, total },
  format,
  maxTotal,
}: {
  side: BookSide;
  level: PerpsOrderBookLevel;
  format: OrderBookPriceFormat | null;
  maxTotal: number;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isBid = side === 'bid';
  // A total of 30 with a maxTotal of 120 gives a bar 25% wide. A maxTotal of 0 gives no bar rather
  // than a width of NaN.
  const share = maxTotal > 0 ? (Number(total) / maxTotal) * 100 : 0;
  return (
    <View
      style={tw('min-h-8 items-center justify-between', isBid ? 'flex-row pr-2' : 'flex-row-reverse pl-2')}
      testID={`${ids.ROW}${side}`}
    >
      <View
        pointerEvents="none"
        style={[
          tw('absolute bottom-0 top-0', isBid ? 'right-0' : 'left-0'),
          {
            width: `${share}%`,
            opacity: DEPTH_OPACITY,
            backgroundColor: colors[isBid ? 'success-default' : 'error-default'],
          },
        ]}
      />
      <Text variant={TextVariant.BodySm} maxFontSizeMultiplier={LARGEST_SCALE}>
        {writeBookSize(total)}
      </Text>
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        maxFontSizeMultiplier={LARGEST_SCALE}
        color={isBid ? TextColor.SuccessDefault : TextColor.ErrorDefault}
      >
        {formatOrderBookPrice(price, format)}
      </Text>
    </View>
  );
}
