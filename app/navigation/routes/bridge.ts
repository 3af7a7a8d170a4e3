import type { BridgeToken } from '@nembra/bridge-controller';
import type { BridgeViewMode, TokenSelectorType } from '~/constants/swaps';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  BRIDGE: {
    ROOT: 'BridgeRoot',
    BRIDGE_VIEW: 'BridgeView',
    TOKEN_SELECTOR: 'BridgeTokenSelector',
    BATCH_SELL_TOKEN_SELECT: 'BridgeBatchSellTokenSelect',
    BATCH_SELL_REVIEW: 'BridgeBatchSellReview',
    HARDWARE_STEPS: 'BridgeHardwareSteps',
    BRIDGE_TRANSACTION_DETAILS: 'BridgeTransactionDetails',
    MODALS: {
      ROOT: 'BridgeModals',
      BATCH_SELL_DEFAULT_SLIPPAGE_MODAL: 'BridgeBatchSellDefaultSlippageModal',
      BATCH_SELL_DESTINATION_TOKEN_SELECTOR_MODAL: 'BridgeBatchSellDestinationTokenSelectorModal',
      BATCH_SELL_FINAL_REVIEW_MODAL: 'BridgeBatchSellFinalReviewModal',
      BATCH_SELL_MINIMUM_RECEIVED_INFO_MODAL: 'BridgeBatchSellMinimumReceivedInfoModal',
      BATCH_SELL_NETWORK_FEE_INFO_MODAL: 'BridgeBatchSellNetworkFeeInfoModal',
      BATCH_SELL_PRICE_IMPACT_INFO_MODAL: 'BridgeBatchSellPriceImpactInfoModal',
      BATCH_SELL_QUOTE_DETAILS_MODAL: 'BridgeBatchSellQuoteDetailsModal',
      CUSTOM_SLIPPAGE_MODAL: 'BridgeCustomSlippageModal',
      DEFAULT_SLIPPAGE_MODAL: 'BridgeDefaultSlippageModal',
      HIGH_RATE_ALERT_MODAL: 'BridgeHighRateAlertModal',
      MISSING_PRICE_MODAL: 'BridgeMissingPriceModal',
      NETWORK_LIST_MODAL: 'BridgeNetworkListModal',
      POST_TRADE_MODAL: 'BridgePostTradeModal',
      PRICE_IMPACT_MODAL: 'BridgePriceImpactModal',
      QUOTE_SELECTOR_MODAL: 'BridgeQuoteSelectorModal',
      RECIPIENT_SELECTOR_MODAL: 'BridgeRecipientSelectorModal',
      RECURRING_INTERVAL_MODAL: 'BridgeRecurringIntervalModal',
      TOKEN_WARNING_MODAL: 'BridgeTokenWarningModal',
      TRANSACTION_DETAILS_BLOCK_EXPLORER: 'BridgeTransactionDetailsBlockExplorerModal',
    },
  },
  SHEET: { HARDWARE_STEPS: 'SheetHardwareSteps', QUICK_BUY: 'SheetQuickBuy' },
} as const;

type Params = {
  [names.BRIDGE.BRIDGE_VIEW]: {
    sourceToken?: BridgeToken;
    destToken?: BridgeToken;
    /** In whole tokens. */
    sourceAmount?: string;
    /** The previous screen, for analytics. */
    sourcePage?: string;
    bridgeViewMode?: BridgeViewMode;
    /** The source of the swap, a value of `KestlyticsSwapsEventSource`. */
    location?: string;
    scrollToTopOnNav?: boolean;
    transactionActiveAbTests?: { key: string; value: string; key_value_pair: string }[];
  };
  [names.BRIDGE.TOKEN_SELECTOR]: { type: TokenSelectorType };
};

export const bridgeRouteNames: AreaRoutes<typeof names, Params> = { names };
