/*
 * Gives the package its static types, with no code at run time. Records from the service are
 * inferred from their schemas, so they describe the data after parsing, while quotes and limits
 * are written out by hand. A Quotes value combines usable quotes and failures in one list, next to
 * the sort orders and custom actions.
 */
import type { InferOutput } from 'valibot';
import type { BuyAction } from './BuyAction';
import type {
  CountrySchema,
  CryptoCurrencySchema,
  FiatCurrencySchema,
  NetworkSchema,
  OrderSchema,
  PaymentMethodSchema,
  ProviderQuoteSchema,
  ProviderSchema,
  QuotesSchema,
} from './schemas';

export type FiatCurrency = InferOutput<typeof FiatCurrencySchema>;
export type CryptoCurrency = InferOutput<typeof CryptoCurrencySchema>;
export type PaymentMethod = InferOutput<typeof PaymentMethodSchema>;
export type Provider = InferOutput<typeof ProviderSchema>;
/** `detected` marks the user's country. */
export type Country = InferOutput<typeof CountrySchema> & { detected?: boolean };
export type Order = InferOutput<typeof OrderSchema>;
export type OnRampNetwork = InferOutput<typeof NetworkSchema>;
export type ProviderQuote = InferOutput<typeof ProviderQuoteSchema>;
export type SortedQuotes = InferOutput<typeof QuotesSchema>['sorted'];
export type CustomAction = InferOutput<typeof QuotesSchema>['customActions'][number];

/** The base URLs of the two services. */
export type SdkParameters = { environment: { orders: string; regions: string } };

/**
 * Convert a string before calculating: '0.1' + 1 gives '0.11', not 1.1.
 */
export type Amount = number | string;

export type Limits = {
  minAmount: number;
  maxAmount: number;
  feeDynamicRate: number;
  feeFixedRate: number;
  quickAmounts: number[] | null;
};

/**
 * The error field is always undefined here and true in QuoteError, so a check of it tells
 * TypeScript which of the two an entry of Quotes is.
 */
export type Quote = {
  provider: Provider;
  crypto: unknown;
  cryptoTranslation?: unknown;
  cryptoId: string;
  fiat: unknown;
  fiatId: string;
  networkFee?: Amount;
  providerFee?: Amount;
  extraFee?: Amount;
  amountIn: Amount;
  amountOut: Amount;
  /** The value that the user receives, at the current price. */
  amountOutInFiat?: number;
  paymentMethod: string;
  receiver?: string;
  isNativeApplePay?: boolean;
  isCustomAction?: boolean;
  tags?: unknown;
  error?: undefined;
  buy?(): Promise<BuyAction>;
  sell?(): Promise<BuyAction>;
};

export type QuoteError = {
  error: true;
  provider?: Provider;
  message: string;
  status?: number | null;
  technicalDetails?: string;
  canRetry?: boolean;
};

export type Quotes = {
  quotes: (Quote | QuoteError)[];
  sorted: SortedQuotes;
  customActions: CustomAction[];
};
