export { getCardWebBaseUrlForNembraEnv } from './constants';
export { CardDeveloperOptionsSection } from './developer/CardDeveloperOptionsSection';
export { cardHomeLink, cardOnboardingLink } from './links';
export { cardQueries } from './queries/cardQueries';
