import { expect, it } from 'vitest';
import { readUnits, sum, writeUsd } from './amounts';
import { Exchange } from './Exchange';

const HOUR_MS = 3_600_000;
const user = `0x${'1'.repeat(40)}`;

/** A random generator that yields the same numbers in every run. */
function createDice(seed: number) {
  let state = seed;
  return (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
}

// After any sequence of actions, an account's value equals its deposits, profits and funding, minus what it paid.
it.each([
  { mode: 'default', isCross: true },
  { mode: 'default', isCross: false },
  { mode: 'unifiedAccount', isCross: true },
  { mode: 'unifiedAccount', isCross: false },
] as const)('nothing is lost or won on the way in the mode $mode, cross $isCross', ({ mode, isCross }) => {
  let now = Date.UTC(2026, 0, 1);
  const exchange = new Exchange('mainnet', () => now, false);
  exchange.credit(user, 100_000_000_000n);
  const account = exchange.find(user)!;
  account.mode = mode;
  account.settle();
  const markets = ['BTC', 'ETH', 'kPEPE', 'SUI'].map((coin) => exchange.findMarket(coin)!);
  for (const market of markets) account.leverages.set(market, { isCross, value: 3n });
  const roll = createDice(7);
  const trade = (market: (typeof markets)[number], isBuy: boolean, dollars: bigint, reduceOnly = false) => {
    const size = reduceOnly ? dollars : (dollars * 1_000_000n) / market.mark;
    const price = market.toPrice(market.toNumber(market.mark) * (isBuy ? 1.2 : 0.8));
    return exchange.place(account, { market, isBuy, price, size, reduceOnly, tif: 'FrontendMarket' });
  };

  let traded = 0;
  for (let step = 0; step < 400; step++) {
    const market = markets[roll(markets.length)]!;
    exchange.setPrice(market, market.seed.price * (0.95 + roll(100) / 1_000));
    if (!trade(market, roll(2) === 0, BigInt(50 + roll(5_000))).error) traded++;
    if (step % 10 === 0) {
      now += HOUR_MS;
      exchange.advance();
    }
  }
  expect(traded).toBeGreaterThan(300);
  for (const { market, size } of [...account.positions.values()]) {
    expect(trade(market, size < 0n, size < 0n ? -size : size, true).error).toBeUndefined();
  }
  expect(account.positions.size).toBe(0);

  const read = (text: string) => readUnits(text, 6)!;
  const won = sum(account.fills, ({ closedPnl, fee }) => read(closedPnl) - read(fee));
  const funded = sum(account.fundings, ({ delta }) => read(delta.usdc));
  expect(account.fundings.length).toBeGreaterThan(40);
  expect(writeUsd(account.value)).toBe(writeUsd(100_000_000_000n + won + funded));
  expect(account.withdrawable(exchange.findDex()!)).toBe(account.value);
});
