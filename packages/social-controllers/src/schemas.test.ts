/*
 * Feeds the schemas flawed answers, and checks what is dropped, what is repaired and what is
 * refused. Names are checked through `nameOfTrader`, so the tests cover what is finally shown.
 */
import * as v from 'valibot';
import { expect, it } from 'vitest';
import { nameOfTrader } from './nameOfTrader';
import { FollowingSchema, LeaderboardSchema, PositionsSchema } from './schemas';

const ada = { profileId: 'ada', address: '0x1', username: 'ada' };

it('skips invalid entries, and refuses a list that has only those', () => {
  const read = (traders: unknown[]) => v.safeParse(LeaderboardSchema, { traders });
  // The second `ada` loses its unreadable `pnl` but stays valid, and is then merged with the
  // first. The `pnl` of `bob` is beyond the limit and is dropped, not the trader.
  const { output } = read([ada, { profileId: 7 }, { ...ada, pnl: 'much' }, { ...ada, profileId: 'bob', pnl: 1e300 }]);
  expect(output).toMatchObject({ traders: [{ profileId: 'ada' }, { profileId: 'bob', pnl: undefined }] });
  expect([read([]).success, read([{ profileId: 7 }]).success]).toEqual([true, false]);
});

it('reads all followed traders, even with unusual names', () => {
  const names = ['x'.repeat(5_000), 'a\u202Edab\n', '\u200B', 7, null];
  const { following } = v.parse(FollowingSchema, {
    following: names.map((username, index) => ({ ...ada, profileId: `${index}`, username })),
  });
  // Long names are cut and invisible characters removed. Where nothing is left, or the name is no
  // text, the address is shown.
  expect(following.map(nameOfTrader)).toEqual(['x'.repeat(100), 'adab', '0x1', '0x1', '0x1']);
  // With neither name nor address, the profile id is the last resort.
  expect(nameOfTrader(v.parse(FollowingSchema, { following: [{ profileId: 'ada' }] }).following[0]!)).toBe('ada');
});

it('reads a token without a name', () => {
  const figures = { positionAmount: 1, boughtUsd: 1, soldUsd: 0, realizedPnl: 0 };
  // The symbol contains an invisible character, and name and trades are missing.
  const position = { positionId: 'a', chain: 'base', tokenAddress: '0x1', tokenSymbol: 'A\u200BB', ...figures };
  const { positions } = v.parse(PositionsSchema, { positions: [position] });
  expect(positions).toMatchObject([{ tokenSymbol: 'AB', tokenName: '', trades: [] }]);
});
