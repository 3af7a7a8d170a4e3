import { GasFeeEstimateType } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { toTransactionParams } from './transactions';

const GWEI = 1_000_000_000;
const address = '0x00000000000000000000000000000000000000a1';

it.each([
  { name: 'its maximum and a usual tip', maximum: 4 * GWEI, tip: 0.02 * GWEI, isTaken: true },
  { name: 'a tip far above what the chain costs', maximum: 4 * GWEI, tip: 4 * GWEI, isTaken: false },
  { name: 'a maximum that no chain needs', maximum: 400 * GWEI, tip: 0, isTaken: false },
])('for a quote on a cheap chain, $name is accepted: $isTaken', async ({ maximum, tip, isTaken }) => {
  const own = { maxFeePerGas: '0x989680', maxPriorityFeePerGas: '0x1' };
  const estimates = { type: GasFeeEstimateType.FeeMarket, medium: own };
  const call = { to: address, from: address, data: '0x', value: '0x0', chainId: 8453 } as const;
  const txFee = { maxFeePerGas: String(maximum), maxPriorityFeePerGas: String(tip) };
  const messenger = { call: async () => ({ estimates }) } as never;
  const params = await toTransactionParams(messenger, call, 'base', '0x2105', txFee);
  const [maxFeePerGas, maxPriorityFeePerGas] = [maximum, tip].map((fee) => `0x${fee.toString(16)}`);
  expect(params).toMatchObject(isTaken ? { maxFeePerGas, maxPriorityFeePerGas } : own);
});
