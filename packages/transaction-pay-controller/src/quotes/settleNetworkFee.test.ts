import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import type { TransactionPayControllerMessenger } from '../types';
import { settleNetworkFee } from './settleNetworkFee';

const prices = vi.hoisted(() => ({ getTokenFiatRate: vi.fn() }));
vi.mock('../utils/tokens', async (load) => ({ ...(await load<object>()), ...prices }));

it.each([
  { rate: { usdRate: '2000' }, noted: { networkFeeFiat: '0.042', totalFiat: '10.042' } },
  // For example at the start of the app.
  { rate: undefined, noted: { networkFeeFiat: '0.1', totalFiat: '10.1' } },
])('notes the paid fee at a price of $rate.usdRate dollars', ({ rate, noted }) => {
  prices.getTokenFiatRate.mockReturnValue(rate);
  const txParams = { from: '0x00000000000000000000000000000000000000a1' };
  const payment = { id: '7', txParams, nembraPay: { networkFeeFiat: '0.1', totalFiat: '10.1' } };
  const txReceipt = { gasUsed: '0x5208', effectiveGasPrice: '0x3b9aca00' };
  const step = { id: '8', chainId: '0x1', paysFor: '7', status: 'confirmed', txParams, txReceipt };
  let stored = payment as unknown as TransactionMeta;
  const call = (action: string, record: TransactionMeta) => {
    if (action === 'TransactionController:updateTransaction') stored = record;
    return { transactions: [stored, step] };
  };
  settleNetworkFee('7', { call } as unknown as TransactionPayControllerMessenger);
  expect(stored.nembraPay).toEqual(noted);
});
