/*
 * Tests the metrics helpers with small hand-made records and no controller. Most fixtures hold
 * just the fields that the tested function reads, hence the casts. The expected amounts follow
 * from the hexadecimal inputs, so changing a receipt or a log means working them out again.
 */
import type { Quote } from '@nembra/bridge-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import {
  calcActualGasUsed,
  findReceivedAmount,
  getEVMTxPropertiesFromTransactionMeta,
  getTxStatusesFromHistory,
  shareReceivedAmount,
} from './metrics';
import type { BridgeHistoryItem } from './types';

/**
 * 0x5208 is 21000 gas and 0x77359400 is 2000000000 wei per gas, which makes 42000000000000 wei.
 */
const receipt = { gasUsed: '0x5208', effectiveGasPrice: '0x77359400' } as const;

// The first quote implies 2 / 0.001 = 2000 dollars per coin, and 0.000042 coins then cost 0.084.
// Without a quoted dollar value the price counts as 0.
it.each([
  { pricingData: { quotedGasInUsd: '2', quotedGasAmount: '0.001' }, gas: { amount: '42000000000000', usd: '0.084' } },
  { pricingData: { quotedGasAmount: '0.001' }, gas: { amount: '42000000000000', usd: '0' } },
])('the used gas costs $gas.usd dollars', ({ pricingData, gas }) => {
  expect(calcActualGasUsed({ pricingData }, receipt)).toEqual(gas);
  // A trade receipt without a gas price gives no result, even if the approval's receipt is
  // complete.
  expect(calcActualGasUsed({ pricingData }, { gasUsed: '0x1' }, receipt)).toBeUndefined();
});

it('returns the status of each transaction of a trade', () => {
  const asset = { address: '0xdAC17F958D2ee523a2206206994597C13D831ec7' };
  // With no source hash, the source and its approval stay pending, but the failure still reaches
  // the destination.
  const item = {
    quote: { srcChainId: 1, srcAsset: asset },
    status: { status: 'FAILED', srcChain: {}, destChain: { txHash: '0x01' } },
    hasApprovalTx: true,
  } as unknown as BridgeHistoryItem;
  expect(getTxStatusesFromHistory(item)).toEqual({
    allowance_reset_transaction: undefined,
    approval_transaction: 'PENDING',
    source_transaction: 'PENDING',
    destination_transaction: 'FAILED',
  });
});

it.each([
  [undefined, 'Transaction dropped'],
  [{ message: 'Too late' }, 'Transaction dropped. Too late'],
])('gives the reason why a transaction without a history failed: %o', (error, error_message) => {
  const record = { chainId: '0x1', status: 'dropped', type: 'swap', error } as unknown as TransactionMeta;
  const properties = getEVMTxPropertiesFromTransactionMeta(record, undefined);
  expect(properties).toMatchObject({ error_message, source_transaction: 'FAILED', token_address_source: '' });
});

it('adds up what the account received of a token, and skips logs without an amount', () => {
  const from = `0x${'a1'.repeat(20)}`;
  const address = `0x${'b2'.repeat(20)}`;
  const transfer = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
  // Address topics are padded to 32 bytes, hence the 24 zeros before the 40 digits of the owner.
  const [pool, owner] = [`0x${'0'.repeat(64)}`, `0x${'0'.repeat(24)}${'a1'.repeat(20)}`];
  const fee = { address, topics: [transfer, owner, pool], data: '0x3' };
  const recordOf = (data: string[]) => {
    const logs = data.map((amount) => ({ address, topics: [transfer, pool, owner], data: amount }));
    return { txParams: { from }, txReceipt: { logs: [...logs, fee] } } as unknown as TransactionMeta;
  };
  const receive = (...data: string[]) => findReceivedAmount({ destAsset: { address } } as Quote, recordOf(data));
  // The empty amount counts as 0, so the sum is 16 + 2 - 3 = 15.
  expect(receive('0x', '0x10', '0x2')).toBe('15');
  // Here just the fee of 3 is left, and a negative sum is reported as undefined.
  expect(receive('0x')).toBeUndefined();
  const sales = ['300', '100'].map((destTokenAmount) => ({ destAsset: { address }, destTokenAmount }) as Quote);
  // Of the 15 received, 300/400 rounds down to 11 and 100/400 to 3. The remaining 1 goes to the
  // first sale.
  expect(shareReceivedAmount(sales, recordOf(['0x10', '0x2']))).toEqual(['12', '3']);
});
