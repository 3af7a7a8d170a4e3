export type RampsSupport = { buy: boolean; sell: boolean };

export type RampsCountryState = { id?: string; stateId?: string; name?: string; supported?: RampsSupport };

export type RampsCountry = {
  id?: string;
  isoCode?: string;
  name?: string;
  flag?: string;
  /** The country's currency. */
  currency?: string;
  /** The dialling prefix and number format: each "X" in the template is a digit. */
  phone?: { prefix?: string; template?: string };
  supported?: RampsSupport;
  states?: RampsCountryState[];
};

export type UserRegion = {
  country: RampsCountry;
  state: RampsCountryState | null;
  /** In lower case: "de" or "us-ny". */
  regionCode: string;
};

export type RampsLimit = { minAmount: number; maxAmount: number };

export type RampsProvider = {
  id: string;
  name: string;
  /** "native" marks the provider whose checkout is drawn by the app itself. */
  type?: string;
  environmentType?: string;
  description?: string;
  hqAddress?: string;
  links?: { name: string; url: string }[];
  logos?: { light: string; dark: string; height: number; width: number };
  /** By asset id. */
  supportedCryptoCurrencies?: Record<string, boolean>;
  /** By fiat currency in lower case, then by payment method. */
  limits?: { fiat?: Record<string, Record<string, RampsLimit>> };
};

export type RampsToken = {
  /** A CAIP-19 id. */
  assetId: string;
  chainId?: string;
  symbol?: string;
  name?: string;
  decimals?: number;
  iconUrl?: string;
  tokenSupported?: boolean;
};

export type RampsTokensResponse = { topTokens: RampsToken[]; allTokens: RampsToken[] };

export type RampsPaymentMethod = {
  id: string;
  name: string;
  /** For example "debit-credit-card" or "bank-transfer". */
  paymentType?: string;
  /** The shortest and longest duration, in minutes. */
  delay?: number[];
  disclaimer?: string;
  score?: number;
  icon?: string;
};

export type RampsQuote = {
  /** The provider's id. */
  provider: string;
  quote: {
    paymentMethod: string;
    amountIn: number;
    /** In whole units of the bought asset. */
    amountOut: number | string;
    /** Returns the checkout's URL; `redirectUrl` is added to its query. */
    buyURL?: string;
    buyWidget?: { url?: string; browser?: string; orderId?: string | null };
    isCustomAction?: boolean;
    totalFees?: number;
    providerFee?: number;
    networkFee?: number;
    cryptoTranslation?: { symbol?: string; chainId?: string };
  };
  providerInfo?: { id?: string; name?: string; type?: string; features?: { buy?: { userAgent?: string } } };
  metadata?: { tags?: { isBestRate?: boolean; isMostReliable?: boolean }; reliability?: number };
};

export type RampsQuotesResponse = {
  success: RampsQuote[];
  /** Provider ids, best first. */
  sorted: { sortBy: string; ids: string[] }[];
  error: { provider?: string; error?: string }[];
  customActions: unknown[];
};

export type RampsBuyWidget = { url: string; browser?: string; orderId?: string | null };
