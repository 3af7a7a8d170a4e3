import type { AreaRoutes } from './AreaRoutes';

const names = {
  PERPS: {
    ROOT: 'PerpsRoot',
    HOME: 'PerpsHome',
    MARKET_LIST: 'PerpsMarketList',
    MARKET_DETAILS: 'PerpsMarketDetails',
    ORDER: 'PerpsOrder',
    TPSL: 'PerpsTPSL',
    CLOSE_POSITION: 'PerpsClosePosition',
    POSITIONS: 'PerpsPositions',
    ORDER_BOOK: 'PerpsOrderBook',
    ORDER_DETAILS: 'PerpsOrderDetails',
    HERO_CARD: 'PerpsHeroCard',
    TRANSACTIONS: 'PerpsTransactions',
    TUTORIAL: 'PerpsTutorial',
    HIP3_DEBUG: 'PerpsHip3Debug',
    ORDER_TRANSACTION: 'PerpsOrderTransaction',
    POSITION_TRANSACTION: 'PerpsPositionTransaction',
    FUNDING_TRANSACTION: 'PerpsFundingTransaction',
    MODALS: {
      ROOT: 'PerpsModals',
      ANNOUNCEMENT: 'PerpsAnnouncementModal',
      TOOLTIP: 'PerpsTooltipModal',
      MODE_SELECTION: 'PerpsModeSelectionModal',
      CROSS_MARGIN_WARNING: 'PerpsCrossMarginWarningModal',
    },
  },
} as const;

export const perpsRouteNames: AreaRoutes<typeof names> = { names };
