import { WhatsHappeningSource } from './events';
import { isWhatsHappeningSectionVisible, useWhatsHappening } from './useWhatsHappening';
import { WhatsHappeningCarousel } from './WhatsHappeningCarousel';

/** The market's news on any other screen. It says so when they cannot be had. */
export function WhatsHappeningFeed({ source }: { source: WhatsHappeningSource }) {
  const { isEnabled, ...news } = useWhatsHappening();
  const isVisible = isWhatsHappeningSectionVisible({ isEnabled, ...news }, { tellsOfFailure: true });
  return isVisible ? <WhatsHappeningCarousel news={news} source={source} /> : null;
}

export const WhatsHappeningPerpsSection = () => <WhatsHappeningFeed source={WhatsHappeningSource.Perps} />;
