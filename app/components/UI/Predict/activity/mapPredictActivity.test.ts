/*
 * Checks how venue records become activity items: claims sharing a transaction hash merge into one
 * item, and a bet stays separate.
 */
import type { PredictActivityRecord } from '@nembra/predict-controller';
import { expect, it } from 'vitest';
import { mapPredictActivity } from './mapPredictActivity';

/**
 * The prefix plus 64 hex digits, the length an id must start with to count as a claim's hash.
 */
const HASH = `0x${'ab'.repeat(32)}`;

it('lists a transaction that claimed from several markets once, with its total amount', () => {
  const record = (id: string, entry: Partial<PredictActivityRecord['entry']>) =>
    ({ id, providerId: 'polymarket', title: 'A goal?', icon: '', entry: { timestamp: 12, ...entry } }) as never;
  const items = mapPredictActivity([
    record(`${HASH}-REDEEM-1`, { type: 'claimWinnings', amount: 2.5 }),
    record(`${HASH}-REDEEM-2`, { type: 'claimWinnings', amount: 0.1093 }),
    record('0x12-TRADE', { type: 'buy', amount: 20 }),
  ]);
  // The details page must show the same amount.
  expect(items[0]?.raw).toMatchObject({ data: { entry: { amount: 2.6093 } } });
  // 2.5 + 0.1093 gives 2.6093, which the row shows cut to 2.60, hence 26 followed by 17 zeros at
  // 18 decimals. The buy has no hash because the mapper reads one only from claims. Timestamps go
  // from 12 seconds to 12,000 milliseconds.
  expect(items.map(({ type, hash, timestamp, data: { token } }) => [type, hash, timestamp, token])).toEqual([
    [
      'predictionClaimWinnings',
      HASH,
      12_000,
      { direction: 'in', amount: '2600000000000000000', decimals: 18, symbol: 'USDC' },
    ],
    [
      'predictionPlaced',
      undefined,
      12_000,
      { direction: 'out', amount: '20000000000000000000', decimals: 18, symbol: 'USDC' },
    ],
  ]);
});
