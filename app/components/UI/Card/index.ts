export { getCardWebBaseUrlForNembraEnv } from './constants';
export { MetalCardImage } from './home/MetalCardImage';
export { VirtualCardImage } from './home/VirtualCardImage';
export { useIsCardDataOutdated } from './hooks/useIsCardDataOutdated';
export { cardHomeLink, cardOnboardingLink } from './links';
export { cardQueries } from './queries/cardQueries';
