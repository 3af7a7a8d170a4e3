import { SectionHeader, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { WhatsHappeningInteractionType, type WhatsHappeningSource, WhatsHappeningView } from './events';
import { ErrorState } from './parts/ErrorState';
import { WhatsHappeningAIGeneratedLabel } from './parts/WhatsHappeningAIGeneratedLabel';
import {
  ViewMoreCard,
  WHATS_HAPPENING_CARD_WIDTH,
  WhatsHappeningCard,
  WhatsHappeningCardSkeleton,
} from './parts/WhatsHappeningCard';
import { WhatsHappeningSelectorsIDs as ids } from './testIds';
import { useWhatsHappeningAssetPrices } from './useAssetPrices';
import { useTrackInteraction } from './useTrackInteraction';
import type { WhatsHappening } from './useWhatsHappening';

export const SKELETON_CARD_COUNT = 5;
const PLACES = Array.from({ length: SKELETON_CARD_COUNT }, (_, place) => place);
const MOST_CARDS = 5;
const GAP = 12;

export type WhatsHappeningCarouselProps = { news: Omit<WhatsHappening, 'isEnabled'>; source: WhatsHappeningSource };

/** The latest news in a horizontal list, under their title. */
export function WhatsHappeningCarousel({ news, source }: WhatsHappeningCarouselProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const track = useTrackInteraction(source, WhatsHappeningView.Carousel);
  const { items, isLoading, isError, refetch } = news;
  const shown = useMemo(() => items.slice(0, MOST_CARDS), [items]);
  const { perpsPriceBySymbol } = useWhatsHappeningAssetPrices(
    useMemo(() => shown.flatMap(({ relatedAssets }) => relatedAssets), [shown]),
  );
  const indexInView = useRef(0);
  const notePan = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const index = Math.round(nativeEvent.contentOffset.x / (WHATS_HAPPENING_CARD_WIDTH + GAP));
    if (index === indexInView.current) return;
    indexInView.current = index;
    const item = shown[index];
    if (item) track(WhatsHappeningInteractionType.Pan, item, index);
  };
  const open = (initialIndex: number) => navigate(RouteNames.WHATS_HAPPENING_DETAIL, { source, initialIndex });

  return (
    <>
      <SectionHeader
        title={strings('whats_happening.title')}
        titleProps={{ testID: ids.SECTION_TITLE }}
        endAccessory={<WhatsHappeningAIGeneratedLabel />}
      />
      {isError ? (
        <ErrorState onRetry={() => void refetch()} />
      ) : (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          onScroll={notePan}
          scrollEventThrottle={100}
          style={tw('-mx-6')}
          contentContainerStyle={[tw('px-6 py-2'), { gap: GAP }]}
          testID={ids.CAROUSEL}
        >
          {isLoading
            ? PLACES.map((place) => <WhatsHappeningCardSkeleton key={place} />)
            : shown.map((item, index) => (
                <WhatsHappeningCard
                  key={item.id}
                  item={item}
                  prices={perpsPriceBySymbol}
                  onPress={() => open(index)}
                  onAssetPress={() => track(WhatsHappeningInteractionType.RelatedAssetPressed, item, index)}
                />
              ))}
          {items.length > MOST_CARDS ? <ViewMoreCard onPress={() => open(MOST_CARDS)} /> : null}
        </ScrollView>
      )}
    </>
  );
}
