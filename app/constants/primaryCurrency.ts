/** Which form of an amount is shown first. "ETH" means the asset's own unit, on any network. */
export const PrimaryCurrency = { Native: 'ETH', Fiat: 'Fiat' } as const;

/** The currencies that the price service supports. */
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
