/** Which form of an amount stands first. "ETH" means the asset itself, on any network. */
export const PrimaryCurrency = { Native: 'ETH', Fiat: 'Fiat' } as const;

/** The currencies in which the price service answers. */
export const PRICE_API_CURRENCIES = [
  'usd',
  'eur',
  'aud',
  'brl',
  'cad',
  'chf',
  'cny',
  'gbp',
  'hkd',
  'idr',
  'inr',
  'jpy',
  'krw',
  'mxn',
  'ngn',
  'nzd',
  'php',
  'rub',
  'sgd',
  'try',
  'uah',
  'vnd',
] as const;
