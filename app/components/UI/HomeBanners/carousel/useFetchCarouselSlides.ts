import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { subscribeToContentPreviewToken } from '~/actions/notificationServices';
import { selectContentfulCarouselEnabledFlag } from '~/selectors/featureFlagController/home';
import { type CarouselSlide, fetchCarouselSlidesFromContentful } from './slides';

const NONE: readonly CarouselSlide[] = [];

/** The published slides. When a request fails, the previous ones stay. */
export function useFetchCarouselSlides(): {
  priorityContentfulSlides: readonly CarouselSlide[];
  regularContentfulSlides: readonly CarouselSlide[];
} {
  const isOn = useSelector(selectContentfulCarouselEnabledFlag);
  const [slides, setSlides] = useState({ priorityContentfulSlides: NONE, regularContentfulSlides: NONE });

  useEffect(() => {
    if (!isOn) return;
    let latest = 0;
    const load = () => {
      latest++;
      const own = latest;
      fetchCarouselSlidesFromContentful().then(
        ({ prioritySlides, regularSlides }) => {
          // The preview token has changed, so this answer is outdated.
          if (own !== latest) return;
          setSlides({ priorityContentfulSlides: prioritySlides, regularContentfulSlides: regularSlides });
        },
        () => {},
      );
    };
    load();
    const unsubscribe = subscribeToContentPreviewToken(load);
    return () => {
      latest = Number.NaN;
      unsubscribe();
    };
  }, [isOn]);
  return slides;
}
