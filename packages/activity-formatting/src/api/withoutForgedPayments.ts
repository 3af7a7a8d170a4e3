import type { AccountTransaction, ValueTransfer } from '@nembra/api-platform-client';
import { areAddressesEqual } from '@nembra/primitives';
import { getKnownTokenMetadata } from '../knownTokens';
import { isNative } from './valueTransfers';

/**
 * Removes possibly forged payments of an account from a stranger's transaction. Any contract can log transfers in any
 * name, to plant a lookalike address; only listed tokens need the account's permission.
 */
export function withoutForgedPayments(
  transaction: AccountTransaction,
  { subjectAddress, isListed }: { subjectAddress: string; isListed(token: string): boolean },
): AccountTransaction {
  const isBelievable = (transfer: ValueTransfer) => {
    const { from, amount, contractAddress: token } = transfer;
    if (!areAddressesEqual(from, subjectAddress)) return true;
    if (amount === '0') return false;
    if (isNative(transfer)) return true;
    return token !== undefined && (isListed(token) || getKnownTokenMetadata(transaction.chainId, token) !== undefined);
  };
  return { ...transaction, valueTransfers: transaction.valueTransfers.filter(isBelievable) };
}
