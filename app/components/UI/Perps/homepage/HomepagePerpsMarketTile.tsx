/*
 * Draws one market as a card on the wallet home, with logo, symbol, live price, change and a
 * sparkline. The live figures are throttled by the caller, and the text of the change also decides
 * the colour of the sparkline, so the two agree on direction. A star on the logo marks a watched
 * market. The skeleton takes the default card size, so the row keeps its height when the tiles
 * replace it.
 */
import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, type PerpsMarketData } from '@nembra/perps-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { useWatchlistSymbols } from '../markets/useWatchlist';
import { colorOfChange, useMarketFigures } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { HomepageSparkline } from './HomepageSparkline';

export const TILE = { cardWidth: 148, cardHeight: 148 } as const;
/**
 * A number and not a style class, because the sparkline's width is calculated from it: 148 - 2 *
 * 12 = 124.
 */
const PADDING = 12;

type TileProps = {
  market: PerpsMarketData;
  onPress: (market: PerpsMarketData) => void;
  /**
   * The shortest time between updates of the live figures, in milliseconds.
   */
  throttleMs: number;
  cardWidth?: number;
  /**
   * Used as a minimum height, so larger text can make the card grow instead of being cut off.
   */
  cardHeight?: number;
};

/** A market on the wallet's home, with its price and the change since yesterday. */
export const HomepagePerpsMarketTile = memo(function HomepagePerpsMarketTile({
  market,
  onPress,
  throttleMs,
  cardWidth = TILE.cardWidth,
  cardHeight = TILE.cardHeight,
}: TileProps) {
  const tw = useTailwind();
  const { price, change, isOld } = useMarketFigures(market, throttleMs);
  // Read from the watchlist in each tile, so a star appears or goes without the parent passing
  // anything new.
  const isWatched = useWatchlistSymbols().includes(market.symbol);
  // The sparkline counts as rising unless the change starts with a minus sign. A change of zero
  // therefore gets the rising colour.
  return (
    <Touchable
      onPress={() => onPress(market)}
      style={[
        tw('justify-between rounded-2xl bg-section'),
        { width: cardWidth, minHeight: cardHeight, padding: PADDING },
      ]}
      pressedStyle={tw('opacity-50')}
      testID={`homepage-perps-tile-${market.symbol}`}
    >
      <View style={tw('flex-row items-center gap-2')}>
        <View>
          <PerpsAssetLogo symbol={market.symbol} size={32} />
          {isWatched ? (
            <View style={tw('absolute -right-1 -top-1 rounded-full bg-default p-0.5')}>
              <Icon name="StarFilled" size={IconSize.Xs} color={IconColor.WarningDefault} />
            </View>
          ) : null}
        </View>
        <Text fontWeight={FontWeight.Medium} numberOfLines={1} style={tw('shrink')}>
          {getPerpsDisplaySymbol(market.symbol)}
        </Text>
      </View>
      <View>
        <Text variant={TextVariant.BodySm} numberOfLines={1}>
          {price}
        </Text>
        <Text variant={TextVariant.BodySm} color={isOld ? TextColor.TextAlternative : colorOfChange(change)}>
          {change}
        </Text>
      </View>
      <HomepageSparkline
        symbol={market.symbol}
        isRising={!change.startsWith('-')}
        width={cardWidth - 2 * PADDING}
        height={28}
      />
    </Touchable>
  );
});

export function HomepagePerpsTileSkeleton() {
  return <Skeleton width={TILE.cardWidth} height={TILE.cardHeight} twClassName="rounded-2xl" />;
}
