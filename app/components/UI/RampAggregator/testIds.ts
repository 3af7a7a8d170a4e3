import { fiatOnRampAggregatorTexts as texts } from '~/locales/en/fiat_on_ramp_aggregator';

export const QuoteSelectors = {
  RECOMMENDED_QUOTE: texts.recommended_quote,
  QUOTE_AMOUNT_LABEL: 'quote-amount',
  QUOTES: 'quotes',
  EXPLORE_MORE_OPTIONS: texts.explore_more_options,
  EXPANDED_QUOTES_SECTION: 'expanded-quotes-section',
  CONTINUE_WITH_PROVIDER: texts.continue_with,
  CLOSE_BUTTON: 'quotes-close-button',
} as const;

export const AggregatorAmountSelectorsIDs = {
  CONTAINER: 'aggregator-amount',
  ASSET: 'aggregator-asset',
  PAYMENT_METHOD: 'aggregator-payment-method',
  FIAT_CURRENCY: 'aggregator-fiat-currency',
  REGION: 'aggregator-region',
  SETTINGS: 'aggregator-settings',
  BALANCE: 'aggregator-balance',
} as const;
