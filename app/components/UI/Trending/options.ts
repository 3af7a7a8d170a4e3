/** By what a list of trending tokens is ordered. */
export const PriceChangeOption = { PriceChange: 'price_change', Volume: 'volume', MarketCap: 'market_cap' } as const;
export type PriceChangeOption = (typeof PriceChangeOption)[keyof typeof PriceChangeOption];

export const SortDirection = { Ascending: 'ascending', Descending: 'descending' } as const;
export type SortDirection = (typeof SortDirection)[keyof typeof SortDirection];

/** The stretch over which a price change is told. */
export const TimeOption = { TwentyFourHours: '24h', SixHours: '6h', OneHour: '1h', FiveMinutes: '5m' } as const;
export type TimeOption = (typeof TimeOption)[keyof typeof TimeOption];

const FIELDS = {
  [TimeOption.TwentyFourHours]: 'h24',
  [TimeOption.SixHours]: 'h6',
  [TimeOption.OneHour]: 'h1',
  [TimeOption.FiveMinutes]: 'm5',
} as const;

/** Under which key a token's record has the change of that stretch. */
export const getPriceChangeFieldKey = (time: TimeOption) => FIELDS[time];

/** What the token service calls the ranking of that stretch. */
export const mapTimeOptionToSortBy = (time: TimeOption) => `${FIELDS[time]}_trending` as const;

export const mapSortByToTimeOption = (sortBy: string | undefined): TimeOption =>
  Object.values(TimeOption).find((time) => mapTimeOptionToSortBy(time) === sortBy) ?? TimeOption.TwentyFourHours;
