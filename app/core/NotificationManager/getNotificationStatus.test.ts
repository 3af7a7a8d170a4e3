import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { getNotificationStatus, isNonceOfPayment } from './getNotificationStatus';

const record = (type: TransactionType, time = 1): TransactionMeta => ({
  id: `${type}-${time}`,
  type,
  time,
  chainId: '0x1',
  networkClientId: 'mainnet',
  status: 'confirmed',
  txParams: { from: '0xab', nonce: '0x0' },
});

it.each<[TransactionType[], boolean]>([
  [['simpleSend'], true],
  [['simpleSend', 'retry'], true],
  [['tokenMethodTransfer'], true],
  [['tokenMethodApprove'], false],
  [['swap', 'retry'], false],
])('calls only sent money a payment: %j', (types, expected) => {
  expect(isNonceOfPayment(types.map(record))).toBe(expected);
});

it('does not call a payment failed whose speed-up was never sent, while the payment itself is on its way', () => {
  const payment = { ...record('simpleSend'), status: 'submitted' } as const;
  const speedUp = { ...record('retry', 2), status: 'failed' } as const;
  expect(getNotificationStatus(speedUp, [payment, speedUp])).toBeUndefined();
  expect(getNotificationStatus(speedUp, [{ ...payment, status: 'failed' }, speedUp])).toBe('error');
});
