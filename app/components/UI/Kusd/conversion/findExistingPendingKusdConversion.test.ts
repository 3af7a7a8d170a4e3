/*
 * Runs the search over one fixed list in which the first three transactions each miss a single
 * condition and the last two differ in their payment token. The chain and account are written in
 * another letter case than in the search, so a plain string comparison would fail here.
 */
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { findExistingPendingKusdConversion } from './findExistingPendingKusdConversion';

const transactionOf = (id: string, fields: object) =>
  ({
    id,
    type: 'kusdConversion',
    chainId: '0xE708',
    txParams: { from: '0xA1' },
    ...fields,
  }) as unknown as TransactionMeta;
const pendingTransactionMetas = [
  transactionOf('another kind', { type: 'simpleSend' }),
  transactionOf('another chain', { chainId: '0x1' }),
  transactionOf('another account', { txParams: { from: '0xB2' } }),
  transactionOf('unpaid', {}),
  transactionOf('paid', { nembraPay: { tokenAddress: '0xC3' } }),
];

// Without a token the first match wins, which is "unpaid" because it stands before "paid".
it.each([
  [undefined, 'unpaid'],
  ['0xc3', 'paid'],
  ['0xd4', undefined],
])('for the token %s, the pending conversion is "%s"', (preferredPaymentTokenAddress, id) => {
  const found = findExistingPendingKusdConversion({
    pendingTransactionMetas,
    selectedAddress: '0xa1',
    preferredPaymentTokenChainId: '0xe708',
    preferredPaymentTokenAddress,
  });
  expect(found?.id).toBe(id);
});
