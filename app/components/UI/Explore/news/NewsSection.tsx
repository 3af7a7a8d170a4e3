/*
 * Shows the news carousel as a section of Explore, reloads it on the shared refresh signal, and
 * disappears when there is nothing to show.
 */
import { type RefreshSignal, useFeedRefresh } from '~/components/UI/Trending';
import {
  isWhatsHappeningSectionVisible,
  useWhatsHappening,
  WhatsHappeningCarousel,
  WhatsHappeningSource,
} from '~/components/UI/WhatsHappening';
import { useIsEmptySection } from '../parts/ExploreSectionList';

export function NewsSection({ refresh }: { refresh?: RefreshSignal }) {
  const news = useWhatsHappening();
  useFeedRefresh(refresh, news.refetch);
  const isVisible = isWhatsHappeningSectionVisible(news, { tellsOfFailure: false });
  // Returning null alone would leave the section's padding and divider in the list.
  useIsEmptySection(!isVisible);
  return isVisible ? <WhatsHappeningCarousel news={news} source={WhatsHappeningSource.Explore} /> : null;
}
