import type { AreaRoutes } from './AreaRoutes';

const names = {
  BRIDGE: {
    ROOT: 'BridgeRoot',
    BRIDGE_VIEW: 'BridgeView',
    BATCH_SELL_REVIEW: 'BridgeBatchSellReview',
    BRIDGE_TRANSACTION_DETAILS: 'BridgeTransactionDetails',
    MODALS: {
      ROOT: 'BridgeModals',
      BATCH_SELL_DEFAULT_SLIPPAGE_MODAL: 'BridgeBatchSellDefaultSlippageModal',
      HIGH_RATE_ALERT_MODAL: 'BridgeHighRateAlertModal',
      MISSING_PRICE_MODAL: 'BridgeMissingPriceModal',
      POST_TRADE_MODAL: 'BridgePostTradeModal',
      PRICE_IMPACT_MODAL: 'BridgePriceImpactModal',
      TOKEN_WARNING_MODAL: 'BridgeTokenWarningModal',
      TRANSACTION_DETAILS_BLOCK_EXPLORER: 'BridgeTransactionDetailsBlockExplorerModal',
    },
  },
} as const;

export const bridgeRouteNames: AreaRoutes<typeof names> = { names };
