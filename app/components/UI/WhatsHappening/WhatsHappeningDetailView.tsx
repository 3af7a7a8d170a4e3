import type { RelatedAsset, TrendItem } from '@nembra/ai-digest-controller';
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  ButtonVariant,
  FontWeight,
  HeaderStandard,
  Icon,
  IconColor,
  IconSize,
  Screen,
  SectionDivider,
  Skeleton,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { Fragment, useMemo, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { WhatsHappeningInteractionType, WhatsHappeningSource, WhatsHappeningView } from './events';
import { ErrorState } from './parts/ErrorState';
import { RelatedAssetAvatar } from './parts/RelatedAssetAvatar';
import { WhatsHappeningAIGeneratedLabel } from './parts/WhatsHappeningAIGeneratedLabel';
import { ImpactLine, WhatsHappeningCardSkeleton } from './parts/WhatsHappeningCard';
import { formatAssetPrice, isRelatedAssetTradable, type PerpsPriceBySymbol } from './prices';
import { getRelatedAssetImageSource, useOpenRelatedAsset, useTradeNavigation } from './relatedAssets';
import { WhatsHappeningSelectorsIDs as ids } from './testIds';
import { useTradablePerpsMarketSymbols, useWhatsHappeningAssetPrices } from './useAssetPrices';
import { type TrackInteraction, useTrackInteraction } from './useTrackInteraction';
import { useWhatsHappening } from './useWhatsHappening';

type Params = { source?: WhatsHappeningSource; initialIndex?: number; outdatedItemId?: string };

/** All news in full. It starts at the item that was pressed or that a link names. */
export function WhatsHappeningDetailView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { source = WhatsHappeningSource.Unknown, initialIndex = 0, outdatedItemId } = useParams<Params>();
  const track = useTrackInteraction(source, WhatsHappeningView.Expanded);
  const { items, isLoading, isError, refetch } = useWhatsHappening();
  const { perpsPriceBySymbol } = useWhatsHappeningAssetPrices(
    useMemo(() => items.flatMap(({ relatedAssets }) => relatedAssets), [items]),
  );
  const { tradableSymbols, isLoading: areMarketsLoading } = useTradablePerpsMarketSymbols();
  // Newer stories can arrive while this screen opens, and would move the pressed one.
  const [pressedId] = useState(items[initialIndex]?.id);
  const wantedId = outdatedItemId ?? pressedId;
  const firstIndex = items.findIndex(({ id }) => id === wantedId);
  const scrollView = useRef<ScrollView>(null);
  const hasScrolled = useRef(false);

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.DETAIL}
      header={<HeaderStandard title={strings('whats_happening.title')} onBack={goBack} />}
    >
      <ScrollView
        ref={scrollView}
        onScrollBeginDrag={() => {
          hasScrolled.current = true;
        }}
        contentContainerStyle={tw('px-6 pb-12')}
      >
        <WhatsHappeningAIGeneratedLabel />
        {outdatedItemId && items.length > 0 && firstIndex < 0 ? (
          <BannerAlert
            severity={BannerAlertSeverity.Info}
            description={strings('whats_happening.outdated')}
            testID={ids.OUTDATED}
          />
        ) : null}
        {isLoading ? <WhatsHappeningCardSkeleton /> : null}
        {isError ? <ErrorState onRetry={() => void refetch()} /> : null}
        {!isLoading && !isError && items.length === 0 ? (
          <TabEmptyState description={strings('whats_happening.empty')} />
        ) : null}
        {items.map((item, index) => (
          <View
            key={item.id}
            onLayout={({ nativeEvent }) => {
              if (index !== firstIndex || index === 0 || hasScrolled.current) return;
              scrollView.current?.scrollTo({ y: nativeEvent.layout.y, animated: false });
            }}
          >
            {index > 0 ? <SectionDivider /> : null}
            <Article
              item={item}
              index={index}
              prices={perpsPriceBySymbol}
              tradableSymbols={tradableSymbols}
              areMarketsLoading={areMarketsLoading}
              track={track}
            />
          </View>
        ))}
      </ScrollView>
    </Screen>
  );
}

type Markets = { prices: PerpsPriceBySymbol; tradableSymbols: ReadonlySet<string>; areMarketsLoading: boolean };
type ArticleProps = Markets & { item: TrendItem; index: number; track: TrackInteraction };

function Article({ item, index, track, ...markets }: ArticleProps) {
  const tw = useTailwind();
  const { title, description, relatedAssets, sources } = item;
  return (
    <View style={tw('gap-3 py-5')}>
      <ImpactLine item={item} />
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {title}
      </Text>
      <Text color={TextColor.TextAlternative}>{description}</Text>
      {relatedAssets.map((asset) => (
        <AssetRow
          key={asset.symbol}
          asset={asset}
          {...markets}
          onOpen={() => track(WhatsHappeningInteractionType.RelatedAssetPressed, item, index)}
          onTrade={() => track(WhatsHappeningInteractionType.TradePressed, item, index)}
        />
      ))}
      {sources.length > 0 ? (
        <View style={tw('flex-row flex-wrap items-center gap-x-4')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('whats_happening.sources')}
          </Text>
          {sources.map(({ url, name }) => (
            <Fragment key={url}>
              <Touchable
                accessibilityRole="link"
                onPress={() => {
                  track(WhatsHappeningInteractionType.SourceClick, item, index);
                  openInBrowser(url);
                }}
                style={tw('min-h-11 flex-row items-center gap-1 rounded-lg')}
                pressedStyle={tw('opacity-50')}
              >
                <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
                  {name}
                </Text>
                <Icon name="Export" size={IconSize.Xs} color={IconColor.IconAlternative} />
              </Touchable>
            </Fragment>
          ))}
        </View>
      ) : null}
    </View>
  );
}

type AssetRowProps = Markets & { asset: RelatedAsset; onOpen: () => void; onTrade: () => void };

function AssetRow({ asset, prices, tradableSymbols, areMarketsLoading, onOpen, onTrade }: AssetRowProps) {
  const tw = useTailwind();
  const oneLine = useOneLine();
  const open = useOpenRelatedAsset(asset);
  const { handleTrade, canTrade } = useTradeNavigation(asset);
  const market = asset.hlPerpsMarket?.[0];
  const { price, percentChange24h } = prices.get(market ?? '') ?? {};
  const { priceText, changeText, changeColor } = formatAssetPrice(price, percentChange24h);
  const { symbol, name = symbol } = asset;
  return (
    <View style={tw('min-h-16 flex-row items-center gap-3')}>
      <Touchable
        isDisabled={!open}
        onPress={() => {
          onOpen();
          void open?.();
        }}
        style={tw('min-h-11 flex-1 flex-row items-center gap-3 rounded-lg')}
        pressedStyle={tw('opacity-50')}
        testID={ids.ASSET(symbol)}
      >
        <RelatedAssetAvatar name={name} image={getRelatedAssetImageSource(asset)} />
        <View style={tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
            {name}
          </Text>
          {market && price === undefined && areMarketsLoading ? (
            <Skeleton width={80} height={20} testID={ids.ASSET_PRICE_SKELETON} />
          ) : market ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={oneLine}>
              {priceText}{' '}
              <Text variant={TextVariant.BodySm} color={changeColor}>
                {changeText}
              </Text>
            </Text>
          ) : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
              {symbol}
            </Text>
          )}
        </View>
      </Touchable>
      {canTrade && isRelatedAssetTradable(asset, tradableSymbols) ? (
        <Button
          variant={ButtonVariant.Secondary}
          size={ButtonSize.Md}
          twClassName="self-center"
          accessibilityLabel={strings('whats_happening.trade_asset', { symbol })}
          onPress={() => {
            onTrade();
            handleTrade();
          }}
          testID={ids.TRADE(symbol)}
        >
          {strings('whats_happening.trade')}
        </Button>
      ) : null}
    </View>
  );
}
