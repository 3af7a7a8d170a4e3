export { getCardWebBaseUrlForNembraEnv } from './constants';
export { MetalCardImage } from './home/MetalCardImage';
export { VirtualCardImage } from './home/VirtualCardImage';
export { cardHomeLink, cardOnboardingLink } from './links';
export { cardQueries } from './queries/cardQueries';
