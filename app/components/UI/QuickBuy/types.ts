import type { QuickBuyAnalyticsContext } from './trade/analytics';

/** The token that a sheet is about. */
export type QuickBuyTarget = {
  tokenAddress: string;
  tokenSymbol: string;
  tokenName?: string;
  /** Of a token that the wallet may not know. */
  tokenDecimals?: number;
  /** CAIP-2 */
  chain: string;
};

export type TradeMode = 'buy' | 'sell';

/** What one sheet offers. */
export type QuickBuyFeatures = {
  tradeModes: readonly TradeMode[];
  quoteDetails: boolean;
  selectQuote: boolean;
  payWithSheet: boolean;
  /** Without it a trade that calls for a question is refused. */
  highPriceImpactModal: boolean;
  fiatCryptoToggle: boolean;
  quickAmountPills: boolean;
};

export const TOP_TRADERS_QUICK_BUY_FEATURES: QuickBuyFeatures = {
  tradeModes: ['buy', 'sell'],
  quoteDetails: true,
  selectQuote: false,
  payWithSheet: true,
  highPriceImpactModal: true,
  fiatCryptoToggle: true,
  quickAmountPills: true,
};

export type QuickBuyScreen =
  'amount' | 'editQuickAmounts' | 'payWith' | 'quoteDetails' | 'selectQuote' | 'priceImpactConfirm';

export type QuickBuyParams = {
  target: QuickBuyTarget;
  tradeMode?: TradeMode;
  features?: QuickBuyFeatures;
  analyticsContext?: QuickBuyAnalyticsContext;
};
