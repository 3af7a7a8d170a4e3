const home = 'predict-next-home';
const event = 'predict-next-event';
const feed = 'predict-next-feed-screen';
type Side = 'away' | 'home';

export const PredictHomeTestIds = {
  HOME: home,
  SCROLL: `${home}-scroll`,
  section: (section: string) => `${home}-section-${section}`,
  sectionHeader: (section: string) => `${home}-section-header-${section}`,
  sectionLoading: (section: string) => `${home}-section-loading-${section}`,
  sectionError: (section: string) => `${home}-section-error-${section}`,
  sectionEmpty: (section: string) => `${home}-section-empty-${section}`,
  sectionRetry: (section: string) => `${home}-section-retry-${section}`,
  event: (venueId: string, eventId: string) => `${event}-${venueId}-${eventId}`,
  eventContent: (venueId: string, eventId: string) => `${event}-content-${venueId}-${eventId}`,
  outcome: (eventId: string, outcomeId: string) => `predict-next-outcome-${eventId}-${outcomeId}`,
  gameQuote: (eventId: string, side: Side) => `predict-next-game-quote-${eventId}-${side}`,
  image: (eventId: string) => `${event}-image-${eventId}`,
  category: (eventId: string) => `${event}-category-${eventId}`,
  volume: (eventId: string) => `${event}-volume-${eventId}`,
  more: (eventId: string) => `${event}-more-${eventId}`,
};

export const PredictFeedScreenTestIds = {
  VIEW: feed,
  BACK: `${feed}-back`,
  UNAVAILABLE: `${feed}-unavailable`,
  TABS: `${feed}-tabs`,
  tab: (tab: string) => `${feed}-tab-${tab}`,
  LIST: `${feed}-list`,
  LOADING: `${feed}-loading`,
  ERROR: `${feed}-error`,
  RETRY: `${feed}-retry`,
  EMPTY: `${feed}-empty`,
  NEXT_PAGE_LOADING: `${feed}-next-page-loading`,
};

export const PredictEventScreenTestIds = {
  VIEW: event,
  BACK: `${event}-back`,
  TITLE: `${event}-title`,
  SUBTITLE: `${event}-subtitle`,
  LOADING: `${event}-loading`,
  ERROR: `${event}-error`,
  ERROR_MESSAGE: `${event}-error-message`,
  RETRY: `${event}-retry`,
  STANDARD_HEADER: `${event}-standard-header`,
  IMAGE: `${event}-image`,
  GAME_HEADER: `${event}-game-header`,
  GAME_STATUS: `${event}-game-status`,
  GAME_METADATA: `${event}-game-metadata`,
  team: (side: Side) => `${event}-team-${side}`,
  teamLogo: (side: Side) => `${event}-team-${side}-logo`,
  teamLogoFallback: (side: Side) => `${event}-team-${side}-logo-fallback`,
  teamName: (side: Side) => `${event}-team-${side}-name`,
  teamScore: (side: Side) => `${event}-team-${side}-score`,
};
