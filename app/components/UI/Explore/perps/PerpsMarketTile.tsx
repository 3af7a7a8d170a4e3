import {
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { View } from 'react-native';
import { colorOfChange, PerpsAssetLogo, useMarketFigures } from '~/components/UI/Perps';
import { strings } from '~/locales/i18n';
import { useOpenPerpsMarket } from './PerpsRowItem';
import type { PerpsFeedItem } from './usePerpsFeed';

type Props = { item: PerpsFeedItem; testIdPrefix: string; sourceSection: string; onCardPress: () => void };

/** A market in a horizontal list, with its live price. */
export function PerpsMarketTile({ item: { market, volume }, testIdPrefix, sourceSection, onCardPress }: Props) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const open = useOpenPerpsMarket();
  const { price, change, isOld } = useMarketFigures(market);
  const press = () => {
    onCardPress();
    open(market, sourceSection);
  };
  return (
    <Touchable
      onPress={press}
      style={tw('gap-3 rounded-2xl bg-muted p-4', isEnlarged ? 'w-56' : 'w-36')}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={`${testIdPrefix}-${market.symbol}`}
    >
      <View style={tw('flex-row items-center gap-2')}>
        <PerpsAssetLogo symbol={market.symbol} size={32} />
        <Text fontWeight={FontWeight.Medium} numberOfLines={1} style={{ flexShrink: 1 }}>
          {getPerpsDisplaySymbol(market.symbol)}
        </Text>
      </View>
      <View>
        <Text
          fontWeight={FontWeight.Medium}
          numberOfLines={1}
          color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
        >
          {price}
        </Text>
        <Text variant={TextVariant.BodySm} color={isOld ? TextColor.TextAlternative : colorOfChange(change)}>
          {change}
        </Text>
      </View>
      {volume ? (
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
          {strings('perps.market.volume', { volume })}
        </Text>
      ) : null}
    </Touchable>
  );
}

export const PerpsMarketTileSkeleton = () => <Skeleton width={144} height={140} twClassName="rounded-2xl" />;
