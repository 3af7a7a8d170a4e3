import type { AreaRoutes } from './AreaRoutes';

const names = {
  PREDICT: {
    ROOT: 'PredictRoot',
    FEED: 'PredictFeed',
    MARKET_LIST: 'PredictMarketList',
    MARKET_DETAILS: 'PredictMarketDetails',
    POSITIONS: 'PredictPositions',
    ACTIVITY_DETAIL: 'PredictActivityDetail',
    NEXT: { HOME: 'PredictNextHome', FEED: 'PredictNextFeed', EVENT: 'PredictNextEvent' },
    MODALS: {
      ROOT: 'PredictModals',
      BUY_PREVIEW: 'PredictBuyPreviewModal',
      SELL_PREVIEW: 'PredictSellPreviewModal',
      UNAVAILABLE: 'PredictUnavailableModal',
      ADD_FUNDS_SHEET: 'PredictAddFundsSheet',
    },
  },
} as const;

export const predictRouteNames: AreaRoutes<typeof names> = { names };
