import { predictFees } from '../../../chain/polymarketContracts';

const sportsLeagues = ['nfl', 'nba', 'epl', 'fifwc', 'atp', 'cs2', 'lol'];

const on = { enabled: true, minimumVersion: '0.0.0' };

/** Predictions with live games, both kinds of fees, a market without fees, a highlighted and a hidden one. */
export const predictFlags = {
  predictEnabled: on,
  predictHomeRedesignEnabled: on,
  predictFeaturedCarousel: { enabled: true, limit: 6 },
  predictHotTabEnabled: on,
  predictPortfolioModuleEnabled: on,
  predictWithAnyTokenEnabled: on,
  predictDepositWalletWithdrawEnabled: on,
  predictFeedBanner: {
    enabled: true,
    id: 'first-look',
    position: 'after-categories',
    severity: 'info',
    title: 'Elections have their own tab',
    link: 'vornel://predict?tab=politics',
    linkLabel: 'Have a look',
  },
  predictWimbledonTab: { enabled: true },
  predictLiveSports: { enabled: true, leagues: sportsLeagues },
  predictExtendedSportsMarkets: { enabled: true, leagues: sportsLeagues },
  predictFakOrders: { enabled: true },
  predictFeeCollection: {
    enabled: true,
    nembraFee: 0.02,
    providerFee: 0.02,
    waiveList: ['20003'],
    collector: predictFees.collector,
    executors: [predictFees.executor],
    permit2Enabled: true,
  },
  predictMarketHighlights: {
    enabled: true,
    highlights: [{ category: 'trending', markets: ['20001'], series: ['10684'] }],
  },
  predictHiddenMarkets: { enabled: true, hidden: [{ category: 'politics', marketIds: ['20006'], slugs: [] }] },
};

const off = { ...on, enabled: false };

export const predictFlagScenarios = {
  /** The older feed by categories, which shows the balance only, and the simple sheet for bets. */
  'predict-older-feed': {
    predictHomeRedesignEnabled: off,
    predictPortfolioModuleEnabled: off,
    predictWithAnyTokenEnabled: off,
  },
  'predict-second-venue': {
    predictConfig: {
      enabled: true,
      venues: { polymarket: { enabled: false }, kalshi: { enabled: true } },
      venueSelection: { enabled: false },
    },
  },
};
