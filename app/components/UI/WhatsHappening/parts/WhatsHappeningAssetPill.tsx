import type { RelatedAsset } from '@nembra/ai-digest-controller';
import { FontWeight, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { ScrollView, View } from 'react-native';
import { formatPercentageChange, type PerpsPriceBySymbol } from '../prices';
import { getRelatedAssetImageSource, useOpenRelatedAsset, useTradeNavigation } from '../relatedAssets';
import { WhatsHappeningSelectorsIDs as ids } from '../testIds';
import { RelatedAssetAvatar } from './RelatedAssetAvatar';

type AssetPillProps = { asset: RelatedAsset; prices: PerpsPriceBySymbol; onPress: () => void };

/** An asset that the news item is about, with the day's price change. */
export function WhatsHappeningAssetPill({ asset, prices, onPress }: AssetPillProps) {
  const tw = useTailwind();
  const openAsset = useOpenRelatedAsset(asset);
  const { handleTrade, canTrade } = useTradeNavigation(asset);
  const open = openAsset ?? (canTrade ? handleTrade : undefined);
  const { text, color } = formatPercentageChange(prices.get(asset.hlPerpsMarket?.[0] ?? '')?.percentChange24h);
  return (
    <Touchable
      isDisabled={!open}
      onPress={() => {
        onPress();
        void open?.();
      }}
      style={tw('min-h-11 flex-row items-center gap-2 rounded-xl bg-default px-2')}
      pressedStyle={tw('opacity-50')}
      testID={ids.ASSET(asset.symbol)}
    >
      <RelatedAssetAvatar name={asset.name || asset.symbol} image={getRelatedAssetImageSource(asset)} size={24} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
        {asset.symbol}
      </Text>
      {text ? (
        <Text variant={TextVariant.BodySm} color={color}>
          {text}
        </Text>
      ) : null}
    </Touchable>
  );
}

/** All assets of a news item, in a row that scrolls sideways. */
export function WhatsHappeningAssetSlider({
  assets,
  prices,
  onPress,
}: {
  assets: readonly RelatedAsset[];
  prices: PerpsPriceBySymbol;
  onPress: () => void;
}) {
  const tw = useTailwind();
  const pills = assets.map((asset) => (
    <WhatsHappeningAssetPill key={asset.symbol} asset={asset} prices={prices} onPress={onPress} />
  ));
  if (assets.length < 2) return <View style={tw('flex-row px-4')}>{pills}</View>;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={tw('gap-2 px-4')}>
      {pills}
    </ScrollView>
  );
}
