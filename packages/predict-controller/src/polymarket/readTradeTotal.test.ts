/*
 * Checks that the cost of a purchase is read from the transfers in its receipt, and that a payment
 * in the older currency gives no total. The receipt is put together from two encoded events, one
 * for the dollars and one for the shares, and the platform is replaced by an object that answers
 * with it.
 */
import { encodeAbiParameters, type Hex, pad, parseAbi, toEventSelector, toHex } from 'viem';
import { expect, it } from 'vitest';
import { MATIC_CONTRACTS_V2 } from './contracts';
import { setPolymarketPlatform } from './platform';
import { readTradeTotal } from './readTradeTotal';

const { collateral, conditionalTokens, legacyCollateral } = MATIC_CONTRACTS_V2;
const [wallet, venue] = [`0x${'11'.repeat(20)}`, `0x${'22'.repeat(20)}`] as const;
const [paymentEvent, sharesEvent] = parseAbi([
  'event Transfer(address indexed from, address indexed to, uint256 value)',
  'event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 amount)',
]);

const payment = (address: Hex, units: bigint) => ({
  address,
  topics: [toEventSelector(paymentEvent), pad(wallet), pad(venue)],
  data: toHex(units, { size: 32 }),
});

it.each([
  { currency: 'the currency of the venue', address: collateral, total: 20.8 },
  { currency: 'the currency of older bets', address: legacyCollateral, total: undefined },
])('a bet that was paid in $currency has cost $total', async ({ address, total }) => {
  // These shares have to match the entry, or there would be no total in either case: 80_000_000n
  // millionths are its size of 80.
  const shares = {
    address: conditionalTokens,
    topics: [toEventSelector(sharesEvent), pad(venue), pad(venue), pad(wallet)],
    data: encodeAbiParameters([{ type: 'uint256' }, { type: 'uint256' }], [7n, 80_000_000n]),
  };
  const receipt = { blockNumber: '0x1', logs: [payment(address, 20_800_000n), shares] };
  setPolymarketPlatform({ askPolygon: async () => receipt } as never);
  // The amount of 20 differs from the expected 20.8, so a total copied from the entry would fail.
  const entry = { type: 'buy', amount: 20, size: 80 } as never;
  expect(await readTradeTotal({ wallet, activity: { id: `0x${'33'.repeat(32)}-TRADE`, entry } })).toBe(total);
});
