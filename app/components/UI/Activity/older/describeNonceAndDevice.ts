import { isSameAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';

/** What the wallet itself has kept was confirmed on this phone, unless it came from another wallet. */
export function describeNonceAndDevice(transaction: TransactionMeta | undefined, ownAddresses: readonly string[]) {
  if (!transaction) return undefined;
  const { from, nonce, to = '' } = transaction.txParams;
  const isOwn = (address: string) => ownAddresses.some((own) => isSameAddress(own, address));
  if (isOwn(to) && !isOwn(from)) return undefined;
  return { nonce: nonce && `#${Number(nonce)}`, device: strings('transactions.from_device_label') };
}
