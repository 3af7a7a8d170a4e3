/** Sort fields of trending tokens. */
export const PriceChangeOption = { PriceChange: 'price_change', Volume: 'volume', MarketCap: 'market_cap' } as const;
export type PriceChangeOption = (typeof PriceChangeOption)[keyof typeof PriceChangeOption];

export const SortDirection = { Ascending: 'ascending', Descending: 'descending' } as const;
export type SortDirection = (typeof SortDirection)[keyof typeof SortDirection];

/** Period of a price change. */
export const TimeOption = { TwentyFourHours: '24h', SixHours: '6h', OneHour: '1h', FiveMinutes: '5m' } as const;
export type TimeOption = (typeof TimeOption)[keyof typeof TimeOption];

const FIELDS = {
  [TimeOption.TwentyFourHours]: 'h24',
  [TimeOption.SixHours]: 'h6',
  [TimeOption.OneHour]: 'h1',
  [TimeOption.FiveMinutes]: 'm5',
} as const;

/** Property of a token's record that holds the price change of a period. */
export const getPriceChangeFieldKey = (time: TimeOption) => FIELDS[time];

/** Name that the token service uses for the ranking of a period. */
export const mapTimeOptionToSortBy = (time: TimeOption) => `${FIELDS[time]}_trending` as const;

export const mapSortByToTimeOption = (sortBy: string | undefined): TimeOption =>
  Object.values(TimeOption).find((time) => mapTimeOptionToSortBy(time) === sortBy) ?? TimeOption.TwentyFourHours;
