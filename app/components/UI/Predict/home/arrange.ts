export const BTC_UP_DOWN_5M_SERIES_ID = '10684';
export const ETH_UP_DOWN_5M_SERIES_ID = '10683';
export const BTC_UP_DOWN_15M_SERIES_ID = '10192';

export const BTC_UP_OR_DOWN_5M_SERIES = {
  id: BTC_UP_DOWN_5M_SERIES_ID,
  slug: 'btc-up-or-down-5m',
  title: 'BTC Up or Down',
  recurrence: '5m',
} as const;
export const ETH_UP_OR_DOWN_5M_SERIES = {
  id: ETH_UP_DOWN_5M_SERIES_ID,
  slug: 'eth-up-or-down-5m',
  title: 'ETH Up or Down',
  recurrence: '5m',
} as const;
export const BTC_UP_OR_DOWN_15M_SERIES = {
  id: BTC_UP_DOWN_15M_SERIES_ID,
  slug: 'btc-up-or-down-15m',
  title: 'BTC Up or Down',
  recurrence: '15m',
} as const;

export const LIVE_NOW_CRYPTO_SERIES = [BTC_UP_OR_DOWN_5M_SERIES, ETH_UP_OR_DOWN_5M_SERIES, BTC_UP_OR_DOWN_15M_SERIES];
export const LIVE_NOW_MAX_CRYPTO = 3;
const LIVE_BETWEEN_CRYPTO = 2;

/** Places a coin after every two games while there are both. */
export function interleaveLiveNowMarkets<Market>(live: readonly Market[], crypto: readonly Market[]): Market[] {
  const coins = crypto.slice(0, LIVE_NOW_MAX_CRYPTO);
  const games = [...live];
  const mixed: Market[] = [];
  let sinceCoin = 0;
  while (coins.length > 0 || games.length > 0) {
    if (coins.length > 0 && (sinceCoin >= LIVE_BETWEEN_CRYPTO || games.length === 0)) {
      mixed.push(coins.shift()!);
      sinceCoin = 0;
    } else {
      mixed.push(games.shift()!);
      sinceCoin++;
    }
  }
  return mixed;
}

const normalizeRowCount = (count: number) => Math.max(1, Math.floor(count) || 1);

/** Distributes items over rows in order; the first rows are the longer ones. */
export function splitIntoRows<Item>(items: readonly Item[], rowCount: number): Item[][] {
  const count = normalizeRowCount(rowCount);
  const rows: Item[][] = [];
  let start = 0;
  for (let row = 0; row < count; row++) {
    const end = start + Math.ceil((items.length - start) / (count - row));
    if (end > start) rows.push(items.slice(start, end));
    start = end;
  }
  return rows;
}
