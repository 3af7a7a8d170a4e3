import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_EVENT_PROPERTY, type PerpsMarketData } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { ScrollView, View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { useMarketFigures } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsLeverage } from '../parts/PerpsLeverage';
import { PerpsMarketListViewSelectorsIDs as ids } from '../testIds';
import { usePerpsSelector } from './useMarketList';

export const RECENTLY_VIEWED_SOURCE_SECTION = 'recently_viewed';
const RECENTLY_VIEWED_MARKET_CLICKED = 'recently_viewed_market_clicked';
const RECENTLY_VIEWED_EVENT_PROPERTY = { MARKET: 'market', POSITION: 'position' } as const;

type OpenMarket = (market: PerpsMarketData) => void;

/** The markets that the user viewed recently. */
export function PerpsRecentlyViewedRail({
  markets,
  onOpen,
}: {
  markets: readonly PerpsMarketData[];
  onOpen: OpenMarket;
}) {
  const tw = useTailwind();
  const { track } = usePerpsAnalyticsTracker();
  const entries = usePerpsSelector((state) => state?.recentlyViewedMarkets);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the controller reads these entries and checks their age.
  const viewed = useMemo(() => {
    const bySymbol = new Map(markets.map((market) => [market.symbol, market]));
    return EngineHolder.context.PerpsController.getRecentlyViewedMarkets().flatMap((one) => bySymbol.get(one) ?? []);
  }, [markets, entries]);
  if (viewed.length === 0) return null;

  const open = (market: PerpsMarketData, index: number) => {
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: RECENTLY_VIEWED_MARKET_CLICKED,
      [RECENTLY_VIEWED_EVENT_PROPERTY.MARKET]: market.symbol,
      [RECENTLY_VIEWED_EVENT_PROPERTY.POSITION]: index + 1,
    });
    onOpen(market);
  };
  return (
    <View style={tw('pb-2')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="px-6 pb-2">
        {strings('perps.market_list.recently_viewed')}
      </Text>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={tw('gap-2 px-6')}>
        {viewed.map((market, index) => (
          <RecentTile key={market.symbol} market={market} onPress={() => open(market, index)} />
        ))}
      </ScrollView>
    </View>
  );
}

function RecentTile({ market, onPress }: { market: PerpsMarketData; onPress: () => void }) {
  const tw = useTailwind();
  const { price, isOld } = useMarketFigures(market);
  return (
    <Touchable
      onPress={onPress}
      style={tw('flex-row items-center gap-3 rounded-xl border border-muted p-3')}
      pressedStyle={tw('bg-muted')}
      testID={`${ids.RECENT_TILE}${market.symbol}`}
    >
      <PerpsAssetLogo symbol={market.symbol} size={32} />
      <View>
        <View style={tw('flex-row items-center gap-1.5')}>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {getPerpsDisplaySymbol(market.symbol)}
          </Text>
          <PerpsLeverage maxLeverage={market.maxLeverage} />
        </View>
        <Text variant={TextVariant.BodySm} color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}>
          {price}
        </Text>
      </View>
    </Touchable>
  );
}
