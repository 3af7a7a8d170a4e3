import { setClockAhead } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { TOKEN_BALANCE_LOADING, TOKEN_RATE_UNDEFINED } from '~/constants/assets';
import { USDC_ADDRESS } from '~/test/assetsState';
import { createRotatingSet } from './pictures/createRotatingSet';
import { getFallbackAssetImageUrls } from './pictures/getFallbackAssetImageUrls';
import { isMarketOpen } from './stocks/isMarketOpen';
import { deriveBalanceFromAssetMarketDetails } from './util/deriveBalanceFromAssetMarketDetails';

const RATES = { [USDC_ADDRESS]: { price: 0.5 } };

it.each([
  { row: { balance: '2' }, rates: RATES, fiat: '$1000.00' },
  {
    row: { balance: '1.234,5', balanceUnformatted: '1234.5', balanceFiat: '617.250,00 $' },
    rates: RATES,
    fiat: '$617250.00',
  },
  { row: {}, stored: '0x1e8480', rates: RATES, fiat: '$1000.00' },
  { row: { balance: '0.000001' }, rates: RATES, fiat: '< $0.01' },
  { row: { balance: '2', balanceFiat: '$5' }, fiat: TOKEN_RATE_UNDEFINED },
  { row: { balance: '2', balanceFiat: '$5', isNative: true }, fiat: '$5' },
  { row: {}, rates: RATES, fiat: TOKEN_BALANCE_LOADING },
])('the row $row is worth $fiat', ({ row, rates, stored, fiat }) => {
  const token = { address: USDC_ADDRESS.toLowerCase(), symbol: 'USDC', decimals: 6, ...row };
  const balances = stored ? { [USDC_ADDRESS]: stored } : {};
  expect(deriveBalanceFromAssetMarketDetails(token, rates, balances, 1000, 'usd').balanceFiat).toBe(fiat);
});

it.each([
  { opens: 13, closes: 20, isOpen: false },
  { opens: 12, closes: 20, isOpen: true },
  { opens: 20, closes: 13, isOpen: true },
  { opens: 20, closes: 12, isOpen: false },
  { closes: 13, isOpen: false },
  { opens: 20, closes: 13, start: 11, isOpen: false },
  { opens: 20, closes: 13, end: 13, isOpen: false },
  { opens: 20, closes: 13, start: 10, end: 12, isOpen: true },
])('at 12:00, a market with %j', ({ opens, closes, start, end, isOpen }) => {
  const at = (hour?: number) => (hour === undefined ? undefined : `2025-06-10T${hour}:00:00Z`);
  const data = {
    market: { nextOpen: at(opens), nextClose: at(closes) },
    nextPause: { start: at(start), end: at(end) },
  };
  expect(isMarketOpen(data, Date.UTC(2025, 5, 10, 12))).toBe(isOpen);
});

it('a market is open by the right time, on a phone that is a day fast', async () => {
  await setClockAhead(86_400_000);
  const isoIn = (ms: number) => new Date(Date.now() - 86_400_000 + ms).toISOString();
  expect(isMarketOpen({ market: { nextOpen: isoIn(-60_000), nextClose: isoIn(60_000) } })).toBe(true);
});

it("requests a token's image under both forms of its address", () => {
  expect(getFallbackAssetImageUrls('0x89', USDC_ADDRESS)?.map((url) => url.split('/tokenIcons/')[1])).toEqual([
    `assets/eip155/137/erc20/${USDC_ADDRESS.toLowerCase()}.png`,
    `assets/eip155/137/erc20/${USDC_ADDRESS}.png`,
  ]);
  expect(getFallbackAssetImageUrls('137', USDC_ADDRESS)).toBeUndefined();
  expect(getFallbackAssetImageUrls('0x89', '../secret')).toBeUndefined();
});

it('removes the oldest failed image first', () => {
  const set = createRotatingSet(2);
  for (const text of ['a', 'b', 'b', 'c']) set.add(text);
  expect([...set.value]).toEqual(['b', 'c']);
});
