import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { isNonceOfPayment } from './getNotificationStatus';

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
