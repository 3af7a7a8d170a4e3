import { useTailwind } from '@nembra/design-system';
import { useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { dismissBanner } from '~/actions/banners';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { BuildConstants } from '~/constants/BuildConstants';
import { BANNER_EVENT_DISMISSED, BANNER_EVENT_PRESSED } from '~/constants/engagement';
import { handleDeeplink } from '~/core/DeeplinkManager';
import { isAllowedBrazeDeeplink } from '~/core/Marketing';
import { selectDismissedBanners } from '~/selectors/banners';
import { useAnalytics } from '~/util/analytics';
import { CarouselTestIds as ids } from '../testIds';
import {
  BEHIND_RESTING,
  BEHIND_RESTING_EMPTY,
  setResting,
  TOP_RESTING,
  useCardValues,
  useTransitionToNextCard,
} from './animations';
import { orderByCardPlacement } from './orderByCardPlacement';
import { PEEK, StackCard, StackCardEmpty } from './StackCard';
import { type CarouselSlide, PREDEFINED_SLIDES } from './slides';
import { useFetchCarouselSlides } from './useFetchCarouselSlides';

/** Suggestions as a stack of cards, with one on top. */
export function ContentCarousel({ section }: { section: HomepageSectionProps }) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const slides = useVisibleSlides();
  const values = useCardValues();
  const { executeTransition } = useTransitionToNextCard(values);
  const isMoving = useRef(false);
  // Only a stack that the user has emptied shows the final card.
  const [isEnding, setEnding] = useState(false);
  const [top, behind] = slides;

  const track = (category: string, slide: CarouselSlide) =>
    trackEvent(
      createEventBuilder({ category })
        .addProperties({ name: slide.analyticsName ?? slide.id })
        .build(),
    );
  const dismiss = async (slide: CarouselSlide) => {
    if (isMoving.current) return;
    isMoving.current = true;
    const isLast = slides.length === 1;
    try {
      await executeTransition('nextCard');
      if (isLast) setEnding(true);
      dispatch(dismissBanner(slide.id));
      track(BANNER_EVENT_DISMISSED, slide);
      requestAnimationFrame(() => {
        setResting(values.top, TOP_RESTING);
        setResting(values.behind, slides.length > 2 ? BEHIND_RESTING : BEHIND_RESTING_EMPTY);
        isMoving.current = false;
      });
    } catch {
      setResting(values.top, TOP_RESTING);
      setResting(values.behind, behind ? BEHIND_RESTING : BEHIND_RESTING_EMPTY);
      isMoving.current = false;
    }
  };
  const open = (slide: CarouselSlide) => {
    track(BANNER_EVENT_PRESSED, slide);
    const { navigation } = slide;
    if (navigation.type === 'function') navigation.navigate();
    else if (isAllowedBrazeDeeplink(navigation.href)) {
      handleDeeplink(navigation.href, BuildConstants.DEEPLINKS.ORIGIN_CAROUSEL);
    }
  };

  return (
    <HomepageSectionWrapper
      {...section}
      enabled={top !== undefined || isEnding}
      viewed
      isLoading={false}
      isEmpty={!top}
      itemCount={slides.length}
      analyticsName="carousel"
    >
      {top ? (
        <View style={[tw('w-full'), { paddingBottom: behind ? PEEK : 0 }]} testID={ids.CONTAINER}>
          {behind ? <StackCard key={behind.id} slide={behind} values={values.behind} /> : null}
          <StackCard
            key={top.id}
            slide={top}
            values={values.top}
            onPress={() => open(top)}
            onDismiss={top.undismissable ? undefined : () => void dismiss(top)}
          />
        </View>
      ) : (
        <StackCardEmpty onFolded={() => setEnding(false)} />
      )}
    </HomepageSectionWrapper>
  );
}

function useVisibleSlides(): readonly CarouselSlide[] {
  const { priorityContentfulSlides, regularContentfulSlides } = useFetchCarouselSlides();
  const dismissed = useSelector(selectDismissedBanners);
  return useMemo(
    () =>
      orderByCardPlacement([...priorityContentfulSlides, ...PREDEFINED_SLIDES, ...regularContentfulSlides]).filter(
        ({ id, undismissable }) => undismissable || !dismissed.includes(id),
      ),
    [priorityContentfulSlides, regularContentfulSlides, dismissed],
  );
}
