export { getCardWebBaseUrlForNembraEnv } from './constants';
export { cardHomeLink, cardOnboardingLink } from './links';
export { cardQueries } from './queries/cardQueries';
