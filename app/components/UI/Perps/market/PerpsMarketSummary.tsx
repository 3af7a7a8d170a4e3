/*
 * Shows a market's price in two sizes: a large section with buttons for the order book and the
 * full-screen chart, and a compact line for headers. Both take their texts and the `isOld` flag
 * from `useShownPrice`, so they agree on what is shown and on when it is out of date. An old price
 * loses its colours in the large section, which also adds a notice below.
 */
import { ButtonIcon, Figure, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { type ShownMarket, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { colorOfChange } from '../parts/LivePrice';
import { PerpsOrderBookSelectorsIDs as bookIds, PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';
import { PerpsMarketHeaderCompactPrice } from './PerpsMarketHeader';
import { useShownPrice } from './useShownPrice';

/**
 * A minimum, not a fixed height: the change line, the notice about old figures or larger text can
 * make the section taller.
 */
export const PRICE_SECTION_HEIGHT = 104;

/** The market's large price with its change today. */
export function PerpsMarketSummary({
  market,
  onFullscreen,
  onHeight,
}: {
  market: ShownMarket;
  onFullscreen: () => void;
  /**
   * Receives the measured height after a layout, so it is called again when a line appears or goes
   * and changes the height.
   */
  onHeight: (height: number) => void;
}) {
  const tw = useTailwind();
  const { navigateToOrderBook } = usePerpsNavigation();
  const { price, changeText, percentText, isOld } = useShownPrice(market);
  // Below one dollar the decimals carry the whole value, so "$0.0512" is not given quiet decimals,
  // while "$3,069.20" is. The test reads the formatted text and therefore depends on the dollar
  // sign coming first; it accepts a point or a comma after the zero.
  const isBelowOne = /^\$0[.,]/.test(price);
  return (
    <View
      style={[tw('px-6 pb-3'), { minHeight: PRICE_SECTION_HEIGHT }]}
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
    >
      <View style={tw('flex-row items-center gap-1')}>
        <View style={tw('flex-1')}>
          <Figure
            amount={price}
            hasQuietDecimals={!isBelowOne}
            color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
            testID={ids.PRICE}
          />
        </View>
        <ButtonIcon
          iconName="Layers"
          accessibilityLabel={strings('perps.order_book.open')}
          onPress={() => navigateToOrderBook(market)}
          testID={bookIds.OPEN_BUTTON}
        />
        <ButtonIcon
          iconName="Expand"
          accessibilityLabel={strings('perps.chart.fullscreen')}
          onPress={onFullscreen}
          testID={ids.FULLSCREEN_BUTTON}
        />
      </View>
      {percentText ? (
        <Text color={TextColor.TextAlternative} testID={ids.CHANGE}>
          <Text color={isOld ? TextColor.TextAlternative : colorOfChange(percentText)}>
            {changeText ? `${changeText} (${percentText})` : percentText}
          </Text>{' '}
          {strings('perps.market_details.in_24_hours')}
        </Text>
      ) : null}
      {isOld ? (
        <Text variant="body-sm" color={TextColor.TextAlternative} testID={ids.OLD_PRICE}>
          {strings('perps.old_figures')}
        </Text>
      ) : null}
    </View>
  );
}

/** The small price with its change, for the header. */
export function CompactPrice({
  market,
  testIDPrice,
  testIDChange,
}: {
  market: ShownMarket;
  testIDPrice?: string;
  testIDChange?: string;
}) {
  const { price, percentText, isOld } = useShownPrice(market);
  return (
    <PerpsMarketHeaderCompactPrice
      symbol={market.symbol}
      currentPrice={price}
      percentChange24h={percentText}
      isOld={isOld}
      testIDPrice={testIDPrice}
      testIDChange={testIDChange}
    />
  );
}
