import type { QuickBuyAnalyticsContext } from './trade/analytics';

/** The token that a sheet is for. */
export type QuickBuyTarget = {
  tokenAddress: string;
  tokenSymbol: string;
  tokenName?: string;
  /** Needed for a token that the wallet may not know. */
  tokenDecimals?: number;
  /** A CAIP-2 id. */
  chain: string;
};

export type TradeMode = 'buy' | 'sell';

export type QuickBuyFeatures = {
  tradeModes: readonly TradeMode[];
  quoteDetails: boolean;
  selectQuote: boolean;
  payWithSheet: boolean;
  /** Without it, a trade with a high price impact is refused. */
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
