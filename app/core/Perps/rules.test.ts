/*
 * Checks the perps rules for lost deposits, mode analytics and number formats against tables of
 * inputs and expected results. The deposit cases run encoded USDC transfers through the detector,
 * with addresses taken from the client config. The last test changes the app's locale, which is
 * why a hook sets it back after each test.
 */
import { encodeUsdcTransfer } from '@nembra/perps-controller';
import type { Hex } from '@nembra/primitives';
import { afterEach, expect, it } from 'vitest';
import { setLocale } from '~/locales/i18n';
import { readMarketTexts } from '~/util/perps';
import { createMobileMarketDataFormatters } from './adapters';
import { createMobileClientConfig } from './createMobileClientConfig';
import { findLostDeposit } from './findLostDeposit';
import { enrichWithPerpsMode } from './perpsModeAnalytics';

afterEach(() => setLocale('en'));

const { contractAddress: bridge, tokenAddress: token } = createMobileClientConfig().hyperliquid.bridges.mainnet;
/**
 * The call goes to the token contract while the recipient sits in the encoded data, so a deposit
 * is a transfer whose recipient is the bridge.
 */
const pay = (amount: string, recipient: Hex = bridge) => ({
  to: token,
  data: encodeUsdcTransfer({ recipient, amount }),
});

// The detector returns the minimum as text if a deposit would be lost: 4.999999 gives '5', exactly
// 5 gives undefined. In the batch, 10 is enough but 0.01 is not, and one such transfer decides the
// result.
it.each([
  { name: 'a deposit that is too small', txParams: pay('4.999999'), minimum: '5' },
  { name: 'the least deposit', txParams: pay('5'), minimum: undefined },
  { name: 'a small payment to somebody else', txParams: pay('1', token), minimum: undefined },
  { name: 'one of a batch', txParams: { to: bridge }, nestedTransactions: [pay('10'), pay('0.01')], minimum: '5' },
  { name: 'another chain', txParams: pay('1'), chainId: '0x1' as Hex, minimum: undefined },
])(
  'detects whether $name would be lost',
  ({ chainId = '0xa4b1' as Hex, txParams, nestedTransactions = [], minimum }) => {
    const transaction = { chainId, txParams: { from: bridge, ...txParams }, nestedTransactions };
    expect(findLostDeposit(transaction)).toBe(minimum);
  },
);

it.each([
  { name: 'Perp Screen Viewed', properties: {}, mode: 'lite' },
  { name: 'Perp Screen Viewed', properties: { perps_mode: 'pro' }, mode: 'pro' },
  { name: 'Asset Viewed', properties: { trade_type: 'Perps' }, mode: 'lite' },
  { name: 'Asset Viewed', properties: { trade_type: 'Swaps' }, mode: undefined },
  { name: 'Perps Something', properties: {}, mode: undefined },
])('adds the mode $mode to "$name" with $properties', ({ name, properties, mode }) => {
  expect(enrichWithPerpsMode({ name, properties }).properties.perps_mode).toBe(mode);
});

it.each([
  { value: 2.5, text: '+2.50%' },
  { value: -0.5, text: '-0.50%' },
  { value: 1234.5, text: '+1,234.50%' },
  { value: Number.POSITIVE_INFINITY, text: '0.00%' },
])('formats a change of $value as $text', ({ value, text }) => {
  expect(createMobileMarketDataFormatters().formatPercentage(value)).toBe(text);
});

it("stores market figures in English for sorting, and shows them in the app's language", async () => {
  await setLocale('de');
  const { formatPerpsFiat: writePrice, priceRangesUniversal: ranges, ...write } = createMobileMarketDataFormatters();
  const texts = {
    price: writePrice(64_539, { ranges }),
    change24h: `-${writePrice(1234.5, { ranges })}`,
    change24hPercent: write.formatPercentage(-1.25),
    volume: write.formatVolume(2.5e6),
  };
  expect(Object.values(texts)).toEqual(['$64,539', '-$1,234.5', '-1.25%', '$2.50M']);
  // German number formats put a non-breaking space before the unit, so whitespace is made uniform
  // before comparing.
  const shown = Object.values(readMarketTexts(texts)).map((text) => text.replace(/\s/g, ' '));
  expect(shown).toEqual(['64.539 $', '-1.234,5 $', '-1,25 %', '2,50 Mio. $']);
  // Placeholders without a number pass through unchanged, and absent fields become empty strings.
  expect(Object.values(readMarketTexts({ price: '$---', change24hPercent: '—' }))).toEqual(['$---', '', '—', '']);
});
