import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { calcActualGasUsed, getEVMTxPropertiesFromTransactionMeta, getTxStatusesFromHistory } from './metrics';
import type { BridgeHistoryItem } from './types';

const receipt = { gasUsed: '0x5208', effectiveGasPrice: '0x77359400' } as const;

it.each([
  { pricingData: { quotedGasInUsd: '2', quotedGasAmount: '0.001' }, gas: { amount: '42000000000000', usd: '0.084' } },
  { pricingData: { quotedGasAmount: '0.001' }, gas: { amount: '42000000000000', usd: '0' } },
])('gas that was used costs $gas.usd dollars', ({ pricingData, gas }) => {
  expect(calcActualGasUsed({ pricingData }, receipt)).toEqual(gas);
  expect(calcActualGasUsed({ pricingData }, { gasUsed: '0x1' }, receipt)).toBeUndefined();
});

it('tells how far each transaction of a trade has come', () => {
  const asset = { address: '0xdAC17F958D2ee523a2206206994597C13D831ec7' };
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
])('says why a transaction without a history failed: %o', (error, error_message) => {
  const record = { chainId: '0x1', status: 'dropped', type: 'swap', error } as unknown as TransactionMeta;
  const properties = getEVMTxPropertiesFromTransactionMeta(record, undefined);
  expect(properties).toMatchObject({ error_message, source_transaction: 'FAILED', token_address_source: '' });
});
