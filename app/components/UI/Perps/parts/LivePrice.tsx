import { FontWeight, Text, TextColor, TextVariant, useTailwind, useTextScale } from '@nembra/design-system';
import type { PerpsMarketData } from '@nembra/perps-controller';
import { View } from 'react-native';
import { formatPercentage, formatPerpsPrice, readMarketTexts } from '~/util/perps';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';

/** The live figures of a market's row, or else those of the last loaded list. */
export function useMarketFigures(market: PerpsMarketData, throttleMs = 1_000) {
  const { symbol, isStale = false } = market;
  const known = readMarketTexts(market);
  const live = usePerpsLivePrices({ symbols: [symbol], throttleMs })[symbol];
  const { isLive } = usePerpsLineState();
  const change = Number.parseFloat(live?.percentChange24h ?? '');
  return {
    price: Number(live?.price) > 0 ? formatPerpsPrice(live?.price ?? '') : known.price,
    change: Number.isNaN(change) ? known.change24hPercent : formatPercentage(change),
    isOld: !isLive || (!live && isStale),
  };
}

/** The colour for a formatted change such as "-1.20%". */
export function colorOfChange(change: string): TextColor {
  if (!/[1-9]/.test(change)) return TextColor.TextAlternative;
  return change.startsWith('-') ? TextColor.ErrorDefault : TextColor.SuccessDefault;
}

export type LivePriceHeaderProps = {
  symbol: string;
  /** Formatted for display. */
  currentPrice: string;
  percentChange24h: string;
  isOld?: boolean;
  testIDPrice?: string;
  testIDChange?: string;
};

/** Limited, as the text stands between buttons in a header. */
const SMALL = { variant: TextVariant.BodySm, maxFontSizeMultiplier: 1.3 } as const;
const LINE_HEIGHT = 20;

/** A market's price and its change today, in one small line. */
export function LivePriceHeader({
  currentPrice,
  percentChange24h,
  isOld,
  testIDPrice,
  testIDChange,
}: LivePriceHeaderProps) {
  const tw = useTailwind();
  const height = LINE_HEIGHT * Math.min(useTextScale(), SMALL.maxFontSizeMultiplier);
  return (
    // Where both don't fit, the change falls onto a second line, which is not drawn: a half of a figure would mislead.
    <View style={[tw('flex-row flex-wrap gap-x-1 overflow-hidden'), { height }]}>
      <Text
        {...SMALL}
        fontWeight={FontWeight.Medium}
        color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
        testID={testIDPrice}
      >
        {currentPrice}
      </Text>
      <Text
        {...SMALL}
        color={isOld ? TextColor.TextAlternative : colorOfChange(percentChange24h)}
        testID={testIDChange}
      >
        {percentChange24h}
      </Text>
    </View>
  );
}
