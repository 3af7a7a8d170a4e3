import { isSameAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';

/** Transactions in the wallet's own records were confirmed on this phone, except for payments received from others. */
export function describeNonceAndDevice(transaction: TransactionMeta | undefined, ownAddresses: readonly string[]) {
  if (!transaction) return undefined;
  const { from, nonce, to = '' } = transaction.txParams;
  const isOwn = (address: string) => ownAddresses.some((own) => isSameAddress(own, address));
  if (isOwn(to) && !isOwn(from)) return undefined;
  return { nonce: nonce && `#${Number(nonce)}`, device: strings('transactions.from_device_label') };
}
