import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { WhatsHappeningSource } from './events';
import { isWhatsHappeningSectionVisible, useWhatsHappening } from './useWhatsHappening';
import { WhatsHappeningCarousel } from './WhatsHappeningCarousel';

/** Market news on the home. */
export function WhatsHappeningSection(section: HomepageSectionProps) {
  const { isEnabled, ...news } = useWhatsHappening();
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isWhatsHappeningSectionVisible({ isEnabled, ...news }, { tellsOfFailure: false })}
      viewed
      refresh={news.refetch}
      isLoading={news.isLoading}
      isEmpty={news.items.length === 0}
      itemCount={news.items.length}
      analyticsName="whats_happening"
    >
      <WhatsHappeningCarousel news={news} source={WhatsHappeningSource.Homepage} />
    </HomepageSectionWrapper>
  );
}
