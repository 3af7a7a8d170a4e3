export const POLYMARKET_PROVIDER_ID = 'polymarket';

/** The chain of the trading wallets: Polygon. */
export const PREDICT_CHAIN_ID = 137;

export const PREDICT_CONSTANTS = { FEATURE_NAME: 'Predict' } as const;

/** Stands for the balance at the venue in the list of tokens to pay with; choosing it means choosing no token. */
export const PREDICT_BALANCE_PLACEHOLDER_ADDRESS = '0x0000000000000000000000000000000000000001';
export const PREDICT_BALANCE_CHAIN_ID = '0x89';
export const PREDICT_BALANCE_TOKEN_KEY = 'predict-balance';

/** In dollars. */
export const MINIMUM_BET = 1;
export const PREDICT_ACTIVITY_PAGE_SIZE = 20;
export const PAYMENT_SELECTOR_NAVIGATION_UNLOCK_DELAY_MS = 1000;
export const PAYMENT_SELECTOR_NAVIGATION_SAFETY_UNLOCK_MS = 5000;
export const PREDICTION_ERROR_TRANSACTION_BATCH_ID = 'NA';

/** Countries where predictions are refused, whatever the venue answers. */
export const GEO_BLOCKED_COUNTRIES = [{ country: 'DE' }, { country: 'RO' }, { country: 'ES' }, { country: 'IN' }];

/** The side of a signed order. */
export enum UtilsSide {
  BUY = 0,
  SELL = 1,
}

export const OrderType = { GTC: 'GTC', FOK: 'FOK', GTD: 'GTD', FAK: 'FAK' } as const;
export type OrderType = (typeof OrderType)[keyof typeof OrderType];

/** Who signs an order. */
export enum SignatureType {
  EOA = 0,
  POLY_PROXY = 1,
  POLY_GNOSIS_SAFE = 2,
  POLY_1271 = 3,
}

export const COLLATERAL_TOKEN_DECIMALS = 6;
export const CONDITIONAL_TOKEN_DECIMALS = 6;
