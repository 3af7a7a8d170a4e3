import type { TrendItem } from '@nembra/ai-digest-controller';
import {
  FontWeight,
  Icon,
  IconSize,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatRelativeTime } from '~/util/formatRelativeTime';
import { getImpactIconName, getImpactLabel, getImpactTextColor } from '../impact';
import type { PerpsPriceBySymbol } from '../prices';
import { WhatsHappeningSelectorsIDs as ids } from '../testIds';
import { WhatsHappeningAssetSlider } from './WhatsHappeningAssetPill';

export const WHATS_HAPPENING_CARD_WIDTH = 280;
export const WHATS_HAPPENING_CARD_MIN_HEIGHT = 230;

const SIZE = { width: WHATS_HAPPENING_CARD_WIDTH, minHeight: WHATS_HAPPENING_CARD_MIN_HEIGHT };

/** The item's market impact and age. */
export function ImpactLine({ item: { impact, publishedAt } }: { item: TrendItem }) {
  const tw = useTailwind();
  const color = getImpactTextColor(impact);
  return (
    <View style={tw('flex-row items-center justify-between gap-2')}>
      <View style={tw('flex-row items-center gap-2')}>
        <Icon name={getImpactIconName(impact)} size={IconSize.Sm} twClassName={`text-${color}`} />
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={color}>
          {getImpactLabel(impact)}
        </Text>
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {formatRelativeTime(publishedAt)}
      </Text>
    </View>
  );
}

export type WhatsHappeningCardProps = {
  item: TrendItem;
  prices: PerpsPriceBySymbol;
  onPress: () => void;
  onAssetPress: () => void;
};

/** One news item in a carousel. */
export function WhatsHappeningCard({ item, prices, onPress, onAssetPress }: WhatsHappeningCardProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  return (
    <View style={[tw('rounded-2xl bg-section pb-4'), SIZE]}>
      <Touchable
        onPress={onPress}
        style={tw('grow gap-2 rounded-2xl p-4')}
        pressedStyle={tw('opacity-50')}
        testID={ids.CARD(item.id)}
      >
        <ImpactLine item={item} />
        <Text fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? undefined : 2} twClassName="pt-1">
          {item.title}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={3}>
          {item.description}
        </Text>
      </Touchable>
      <WhatsHappeningAssetSlider assets={item.relatedAssets} prices={prices} onPress={onAssetPress} />
    </View>
  );
}

export function WhatsHappeningCardSkeleton() {
  const tw = useTailwind();
  return (
    <View style={[tw('justify-between rounded-2xl bg-section p-4'), SIZE]}>
      <View style={tw('gap-3')}>
        <Skeleton width={96} height={20} />
        <Skeleton width={240} height={48} />
        <Skeleton width={220} height={40} />
      </View>
      <Skeleton width={120} height={44} />
    </View>
  );
}

/** Last card of a carousel, which opens the full list. */
export function ViewMoreCard({ onPress }: { onPress: () => void }) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      style={[tw('items-center justify-center gap-2 rounded-2xl bg-section p-4'), { ...SIZE, width: 160 }]}
      pressedStyle={tw('opacity-50')}
      testID={ids.VIEW_MORE}
    >
      <Icon name="ArrowRight" />
      <Text fontWeight={FontWeight.Medium}>{strings('whats_happening.view_more')}</Text>
    </Touchable>
  );
}
