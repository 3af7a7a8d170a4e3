/** The values that the venue accepts as `interval`. */
export const PredictPriceHistoryInterval = {
  ONE_HOUR: '1h',
  SIX_HOUR: '6h',
  ONE_DAY: '1d',
  ONE_WEEK: '1w',
  ONE_MONTH: '1m',
  MAX: 'max',
} as const;
export type PredictPriceHistoryInterval =
  (typeof PredictPriceHistoryInterval)[keyof typeof PredictPriceHistoryInterval];

export type PriceHistoryParams = {
  /** The id of the token whose prices are wanted. */
  marketId: string;
  /** Minutes between two points. */
  fidelity?: number;
  interval?: PredictPriceHistoryInterval;
  /** In seconds. If given, `interval` is ignored. */
  startTs?: number;
  endTs?: number;
};
/** `timestamp` is in seconds for shares, and in milliseconds for coins. */
export type PredictPricePoint = { timestamp: number; price: number };

export type CryptoPriceParams = { symbol: string; eventStartTime: string; variant: string; endDate: string };
export type CryptoTargetPriceParams = CryptoPriceParams & { eventId?: string; twapWindowSeconds?: number };

export type PriceQuery = { marketId: string; outcomeId: string; outcomeTokenId: string };
/** Dollars per share; 0 where there is no offer. */
export type PriceResult = PriceQuery & { entry: { buy: number; sell: number } };
export type PricesAnswer = { providerId: string; results: PriceResult[] };
