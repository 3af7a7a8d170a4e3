export const NFL_FEED_SCREEN_ID = 'sports-football-nfl';
export const NCAA_FEED_SCREEN_ID = 'sports-football-ncaa';
export const NFL_GAMES_FEED_ID = 'sports-football-nfl-games';
export const NFL_WIN_TOTALS_FEED_ID = 'sports-football-nfl-win-totals';
export const NCAA_GAMES_FEED_ID = 'sports-football-ncaa-games';
export const NCAA_WIN_TOTALS_FEED_ID = 'sports-football-ncaa-win-totals';

export type FeedScreenTab = { id: string; label: string; feedId: string };
export type FeedScreenDefinition = { title: string; selectionLabel: string; tabs: readonly FeedScreenTab[] };

const screenOf = (selectionLabel: string, games: string, props: string): FeedScreenDefinition => ({
  title: 'Sports',
  selectionLabel,
  tabs: [
    { id: 'games', label: 'Games', feedId: games },
    { id: 'props', label: 'Props', feedId: props },
  ],
});

/** The feeds that have a screen of their own. */
export const FEED_SCREENS: Readonly<Record<string, FeedScreenDefinition>> = {
  [NFL_FEED_SCREEN_ID]: screenOf('NFL', NFL_GAMES_FEED_ID, NFL_WIN_TOTALS_FEED_ID),
  [NCAA_FEED_SCREEN_ID]: screenOf('NCAAF', NCAA_GAMES_FEED_ID, NCAA_WIN_TOTALS_FEED_ID),
};

export const getFeedScreen = (id: string): FeedScreenDefinition | undefined =>
  Object.hasOwn(FEED_SCREENS, id) ? FEED_SCREENS[id] : undefined;

/** Returns the first tab if there is none with this id. */
export const getFeedScreenTab = ({ tabs }: FeedScreenDefinition, tabId?: string): FeedScreenTab =>
  tabs.find(({ id }) => id === tabId) ?? tabs[0]!;
