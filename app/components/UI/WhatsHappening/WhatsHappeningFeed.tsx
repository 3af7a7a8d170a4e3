import { WhatsHappeningSource } from './events';
import { isWhatsHappeningSectionVisible, useWhatsHappening } from './useWhatsHappening';
import { WhatsHappeningCarousel } from './WhatsHappeningCarousel';

/** Market news for screens other than the home. Shows an error when they cannot be loaded. */
export function WhatsHappeningFeed({ source }: { source: WhatsHappeningSource }) {
  const { isEnabled, ...news } = useWhatsHappening();
  const isVisible = isWhatsHappeningSectionVisible({ isEnabled, ...news }, { tellsOfFailure: true });
  return isVisible ? <WhatsHappeningCarousel news={news} source={source} /> : null;
}

export const WhatsHappeningPerpsSection = () => <WhatsHappeningFeed source={WhatsHappeningSource.Perps} />;
