import { isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '../types';

/** The transaction that sped up this one. A cancel is not included, since it does something else. */
export function findReplacement(
  { replacedById, txParams }: TransactionMeta,
  transactions: readonly TransactionMeta[],
): TransactionMeta | undefined {
  const replacement = transactions.find(({ id }) => id === replacedById);
  const { to, data = '0x', value = '0x0' } = txParams;
  const other = replacement?.txParams;
  const isSame =
    isSameHex(other?.to, to) && (other?.data ?? '0x') === data && BigInt(other?.value ?? 0) === BigInt(value);
  return isSame ? replacement : undefined;
}
