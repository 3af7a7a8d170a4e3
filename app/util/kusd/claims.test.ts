/*
 * Tests how a claim's payout is read from receipt logs and how its value is converted. The logs
 * are encoded as ERC-20 Transfer events, so the decoding is exercised too.
 */
import { encodeAbiParameters, encodeEventTopics, erc20Abi, type Hex, parseAbiParameters } from 'viem';
import { expect, it } from 'vitest';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { convertKusdClaimAmount, getClaimPayoutFromReceipt } from './index';

const ME: Hex = `0x${'a1'.repeat(20)}`;
const DISTRIBUTOR: Hex = `0x${'b2'.repeat(20)}`;
const payment = (address: Hex, to: Hex, amount: bigint) => ({
  address,
  topics: encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer', args: { from: DISTRIBUTOR, to } }) as Hex[],
  data: encodeAbiParameters(parseAbiParameters('uint256'), [amount]),
});

it('counts only the kUSD that a claim paid to its sender', () => {
  // The first payment comes from another contract and the second goes to someone else, so only
  // 1,000,000 + 500,000 remain.
  const logs = [
    payment(DISTRIBUTOR, ME, 9n),
    payment(KUSD_TOKEN_ADDRESS, DISTRIBUTOR, 7n),
    payment(KUSD_TOKEN_ADDRESS, ME, 1_000_000n),
    payment(KUSD_TOKEN_ADDRESS, ME, 500_000n),
  ];
  expect(getClaimPayoutFromReceipt(logs, ME)).toBe('1500000');
  expect(getClaimPayoutFromReceipt([], ME)).toBeUndefined();
});

// 1500000 units are 1.5 dollars, and 1.5 × 2250 / 2500 = 1.35. Without the dollar rate the amount
// stays in dollars.
it.each([
  [2250, 2500, '1.35', true],
  [2250, undefined, '1.5', false],
])('with the rates %s and %s a claim of $1.50 is worth %s', (conversionRate, usdConversionRate, text, isConverted) => {
  const claim = convertKusdClaimAmount({ claimAmountRaw: '1500000', conversionRate, usdConversionRate });
  expect(claim.fiatValue.toFixed()).toBe(text);
  expect(claim.isConverted).toBe(isConverted);
});
