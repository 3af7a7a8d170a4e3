/*
 * Draws a market's grouped order book as a vertical ladder with asks on top, the spread in the
 * middle and bids below, followed by a bar that compares the two sides. The hook supplies the
 * book, the price step and one price format, which the panel passes down to the rows and the
 * spread. A row hands its price back to the caller, and the step button opens a sheet whose choice
 * goes straight to the hook's setter. Until a book arrives, a skeleton takes its place, or a short
 * message if loading has failed.
 */
import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, type PerpsOrderBookLevel } from '@nembra/perps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PerpsProModalPortal } from '../pro/PerpsProModalPortal';
import { PerpsProMarketViewSelectorsIDs as ids } from '../testIds';
import {
  type BookSide,
  FAST_ORDER_BOOK_LEVELS,
  formatOrderBookPrice,
  getDepthRatio,
  type OrderBookPriceFormat,
} from './orderBookGrouping';
import { PerpsProOrderBookConfigSheet, writeStep } from './PerpsProOrderBookConfigSheet';
import { useGroupedOrderBook } from './useGroupedOrderBook';
import { writeBookSize } from './writeBookSize';

/**
 * Rows, the spread and the skeleton share this height, so the panel doesn't jump when the first
 * book replaces the skeleton. Each half reserves 7 * 32 = 224 even with fewer levels, which keeps
 * the spread in place.
 */
const ROW_HEIGHT = 32;
/**
 * The depth bar shares its area with the row's text, so it has to stay faint enough to read
 * through.
 */
const DEPTH_OPACITY = 0.15;
/** With larger text, the price and size of a row would overlap. */
const SMALL = { variant: TextVariant.BodyXs, maxFontSizeMultiplier: 1.1 } as const;

/** The order book as a list of prices. Pressing a price sets it in the order form. */
export function PerpsProOrderBookPanel({
  symbol,
  onCollapse,
  onSelectPrice,
}: {
  symbol: string;
  onCollapse: () => void;
  /**
   * Receives the level's own price string, such as "65000", and not the shortened text of the row,
   * such as "65K".
   */
  onSelectPrice: (price: string) => void;
}) {
  const tw = useTailwind();
  const { book, hasFailed, step, steps, setStep, format } = useGroupedOrderBook(symbol, FAST_ORDER_BOOK_LEVELS);
  const [isChoosing, setChoosing] = useState(false);
  const close = () => setChoosing(false);
  // Totals are cumulative, so the bars grow away from the spread. Both sides are divided by the
  // same maximum, which makes them comparable: a total of 5 in a book with a maximum of 20 fills a
  // quarter of the row. The fallback to 1 avoids 0 / 0 when all totals are zero. The price can
  // serve as the key because grouping leaves one level per price on a side.
  const drawSide = (side: BookSide, levels: readonly PerpsOrderBookLevel[]) =>
    levels.map((level) => (
      <LadderRow
        key={level.price}
        {...{ side, level, format }}
        share={Number(level.total) / (book?.maxTotal || 1)}
        onPress={() => onSelectPrice(level.price)}
      />
    ));
  return (
    <View testID={ids.ORDER_BOOK}>
      <View style={tw('min-h-11 flex-row items-center justify-between')}>
        <TextButton
          onPress={() => setChoosing(true)}
          isDisabled={!step}
          textProps={{ variant: TextVariant.BodySm }}
          accessibilityLabel={strings('perps.order_book.step')}
          testID={ids.ORDER_BOOK_STEP}
        >
          {step ? strings('perps.order_book.step_of', { step: writeStep(step) }) : ' '}
        </TextButton>
        <ButtonIcon
          iconName="Collapse"
          size={ButtonIconSize.Sm}
          accessibilityLabel={strings('perps.order_book.hide')}
          onPress={onCollapse}
          testID={ids.ORDER_BOOK_HIDE}
        />
      </View>
      <View style={tw('min-h-8 flex-row items-center justify-between')}>
        {[strings('perps.order_book.price'), getPerpsDisplaySymbol(symbol)].map((label) => (
          <Text key={label} {...SMALL} color={TextColor.TextAlternative}>
            {label}
          </Text>
        ))}
      </View>
      {hasFailed && !book ? (
        <Text {...SMALL} color={TextColor.TextAlternative}>
          {strings('perps.order_book.failed')}
        </Text>
      ) : null}
      {book ? (
        <>
          {/* The best bid and the best ask are next to each other in the middle. */}
          <View style={[tw('justify-end'), { minHeight: FAST_ORDER_BOOK_LEVELS * ROW_HEIGHT }]}>
            {drawSide('ask', book.asks.toReversed())}
          </View>
          <Spread bid={book.bids[0]?.price} ask={book.asks[0]?.price} format={format} />
          <View style={{ minHeight: FAST_ORDER_BOOK_LEVELS * ROW_HEIGHT }}>{drawSide('bid', book.bids)}</View>
          <Ratio ratio={getDepthRatio(book.bids, book.asks)} />
        </>
      ) : hasFailed ? null : (
        <OrderBookLadderSkeleton testID={ids.ORDER_BOOK} />
      )}
      {isChoosing ? (
        <PerpsProModalPortal onRequestClose={close}>
          <PerpsProOrderBookConfigSheet steps={steps} step={step} onChoose={setStep} onClose={close} />
        </PerpsProModalPortal>
      ) : null}
    </View>
  );
}

/**
 * One price of the ladder. The bar is anchored to the right edge and lets touches through, so a
 * press on it still reaches the row.
 */
function LadderRow({
  side,
  level: { price, total },
  share,
  format,
  onPress,
}: {
  side: BookSide;
  level: PerpsOrderBookLevel;
  share: number;
  format: OrderBookPriceFormat | null;
  onPress: () => void;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isBid = side === 'bid';
  // The label for screen readers keeps this full text, while the narrow visible column drops the
  // dollar sign.
  const text = formatOrderBookPrice(price, format);
  return (
    <Touchable
      onPress={onPress}
      drawnSize={ROW_HEIGHT}
      accessibilityLabel={strings('perps.order_book.take_price', { price: text })}
      style={[tw('flex-row items-center justify-between'), { height: ROW_HEIGHT }]}
      testID={`${ids.ORDER_BOOK_ROW}${side}`}
    >
      <View
        pointerEvents="none"
        style={[
          tw('absolute bottom-0 right-0 top-0'),
          {
            width: `${share * 100}%`,
            opacity: DEPTH_OPACITY,
            backgroundColor: colors[isBid ? 'success-default' : 'error-default'],
          },
        ]}
      />
      <Text {...SMALL} fontWeight={FontWeight.Medium} color={isBid ? TextColor.SuccessDefault : TextColor.ErrorDefault}>
        {text.replace('$', '').trim()}
      </Text>
      <Text {...SMALL} twClassName="pr-1">
        {writeBookSize(total)}
      </Text>
    </Touchable>
  );
}

function Spread({ bid, ask, format }: { bid?: string; ask?: string; format: OrderBookPriceFormat | null }) {
  const tw = useTailwind();
  // The spread can be far smaller than the prices, so it drops their scale: between 65000 and
  // 66000, shown as 65K and 66K, it reads 1,000 and not 1K. The decimals stay those of the book.
  // If either side is empty, the value is blank but the row keeps its height.
  const spread =
    bid && ask ? formatOrderBookPrice(Number(ask) - Number(bid), format && { ...format, divisor: 1, suffix: '' }) : '';
  return (
    <View style={[tw('flex-row items-center justify-between'), { minHeight: ROW_HEIGHT }]}>
      <Text {...SMALL} color={TextColor.TextAlternative}>
        {strings('perps.order_book.spread')}
      </Text>
      <Text {...SMALL} fontWeight={FontWeight.Medium}>
        {spread.replace('$', '').trim()}
      </Text>
    </View>
  );
}

function Ratio({ ratio }: { ratio: ReturnType<typeof getDepthRatio> }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  if (!ratio) return null;
  const { buyPercent, sellPercent } = ratio;
  // The percentages serve both as text and as flex weights: with 57 and 43, the two bars share the
  // width left by the gap in that proportion. The keys also complete the translation keys below.
  const sides = [
    { key: 'buy', percent: buyPercent, color: colors['success-default'], text: TextColor.SuccessDefault },
    { key: 'sell', percent: sellPercent, color: colors['error-default'], text: TextColor.ErrorDefault },
  ] as const;
  return (
    <View style={tw('gap-2 pt-3')}>
      <View style={tw('h-1 flex-row gap-1')}>
        {sides.map(({ key, percent, color }) => (
          <View key={key} style={[tw('rounded-full'), { flexGrow: percent, backgroundColor: color }]} />
        ))}
      </View>
      <View style={tw('flex-row justify-between')}>
        {sides.map(({ key, percent, text }) => (
          <Text key={key} {...SMALL} color={text}>
            {strings(`perps.order_book.${key}`, { percent })}
          </Text>
        ))}
      </View>
    </View>
  );
}

const SKELETON_ROWS = Array.from({ length: FAST_ORDER_BOOK_LEVELS }, (_, index) => index);

/**
 * Mirrors the loaded ladder: asks, spread, bids and ratio. A change to that layout needs the same
 * change here, or the content shifts when the book arrives.
 */
function OrderBookLadderSkeleton({ testID }: { testID: string }) {
  const tw = useTailwind();
  const drawRows = (key: string) =>
    SKELETON_ROWS.map((index) => (
      <View key={`${key}-${index}`} style={[tw('flex-row items-center justify-between'), { height: ROW_HEIGHT }]}>
        <Skeleton height={12} width="42%" />
        <Skeleton height={12} width="32%" />
      </View>
    ));
  return (
    <View testID={`${testID}-skeleton`} aria-busy>
      {drawRows('ask-skeleton')}
      <View style={[tw('items-end justify-center'), { height: ROW_HEIGHT }]}>
        <Skeleton height={12} width="48%" />
      </View>
      {drawRows('bid-skeleton')}
      <View style={tw('gap-2 pt-3')}>
        <Skeleton height={4} width="100%" twClassName="rounded-full" />
        <View style={tw('flex-row justify-between')}>
          <Skeleton height={12} width={52} />
          <Skeleton height={12} width={52} />
        </View>
      </View>
    </View>
  );
}
