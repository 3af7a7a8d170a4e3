export { WhatsHappeningSource } from './events';
export { WhatsHappeningSelectorsIDs } from './testIds';
export { isWhatsHappeningSectionVisible, useWhatsHappening, type WhatsHappening } from './useWhatsHappening';
export { WhatsHappeningCarousel, type WhatsHappeningCarouselProps } from './WhatsHappeningCarousel';
export { WhatsHappeningFeed, WhatsHappeningPerpsSection } from './WhatsHappeningFeed';
export { WhatsHappeningSection } from './WhatsHappeningSection';
export { whatsHappeningLink } from './whatsHappeningLink';
