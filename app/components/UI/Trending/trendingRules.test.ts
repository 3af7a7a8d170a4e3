/*
 * Pins the order in which trending tokens are sorted, which tokens are filtered out, and that the
 * mapping between periods and sort keys can be reversed. One shared token list feeds the sort
 * cases, and the ids are joined into a string so that a failure shows the whole order.
 */
import { expect, it } from 'vitest';
import { mapSortByToTimeOption, mapTimeOptionToSortBy, PriceChangeOption, SortDirection, TimeOption } from './options';
import { filterLowQualityTokens, sortTrendingTokens } from './sortTrendingTokens';

/**
 * Only `a` has a one-hour change, so the one-hour case puts it first and leaves `b c quiet d` in
 * input order.
 */
const token = (id: string, price: string | undefined, h24?: string, aggregatedUsdVolume?: number) => ({
  id,
  price,
  priceChangePct: { h24, h1: id === 'a' ? '99' : undefined },
  aggregatedUsdVolume,
});
const tokens = [
  token('a', '1', '3', 10),
  token('free', '0', '900'),
  token('b', '1', '5', 30),
  token('c', '2', '5', 0),
  token('unknown', undefined, '7', 20),
  token('quiet', '1', 'much'),
  token('d', '1', '-1'),
];

// `b` and `c` tie at 5 and keep their input order; `quiet`, whose change is not a number, ranks
// between 3 and -1.
it.each([
  [undefined, undefined, undefined, 'b c a quiet d free unknown'],
  [PriceChangeOption.PriceChange, SortDirection.Ascending, undefined, 'd quiet a b c free unknown'],
  [PriceChangeOption.PriceChange, undefined, TimeOption.OneHour, 'a b c quiet d free unknown'],
  [PriceChangeOption.Volume, undefined, undefined, 'b unknown a free c quiet d'],
])('sorts by %s %s over %s, and puts tokens without that value last', (option, direction, time, order) => {
  expect(
    sortTrendingTokens(tokens, option, direction, time)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(order);
});

it('removes tokens without a name, and recognises both names of each period', () => {
  const named = [{ symbol: 'A', name: 'A' }, { symbol: 'B', name: ' ' }, { symbol: '', name: 'C' }, { symbol: 'D' }];
  expect(filterLowQualityTokens(named)).toEqual([named[0]]);
  for (const time of Object.values(TimeOption)) expect(mapSortByToTimeOption(mapTimeOptionToSortBy(time))).toBe(time);
});
