import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import type { PerpsMarketData } from '@nembra/perps-controller';
import { formatPercentage, formatPerpsPrice, readMarketTexts } from '~/util/perps';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';

/** The figures of a row: what is live, else what the list said when it was read. */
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

/** The colour of a written change such as "-1.20%". */
export function colorOfChange(change: string): TextColor {
  if (!/[1-9]/.test(change)) return TextColor.TextAlternative;
  return change.startsWith('-') ? TextColor.ErrorDefault : TextColor.SuccessDefault;
}

export type LivePriceHeaderProps = {
  symbol: string;
  /** Written for people. */
  currentPrice: string;
  percentChange24h: string;
  isOld?: boolean;
  testIDPrice?: string;
  testIDChange?: string;
};

/** It stands in a bar, between buttons. */
const SMALL = { variant: TextVariant.BodySm, maxFontSizeMultiplier: 1.3 } as const;

/** A market's price and how it did today, on one small line. */
export function LivePriceHeader({
  currentPrice,
  percentChange24h,
  isOld,
  testIDPrice,
  testIDChange,
}: LivePriceHeaderProps) {
  return (
    <Text {...SMALL} numberOfLines={1}>
      <Text
        {...SMALL}
        fontWeight={FontWeight.Medium}
        color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
        testID={testIDPrice}
      >
        {currentPrice}
      </Text>{' '}
      <Text
        {...SMALL}
        color={isOld ? TextColor.TextAlternative : colorOfChange(percentChange24h)}
        testID={testIDChange}
      >
        {percentChange24h}
      </Text>
    </Text>
  );
}
