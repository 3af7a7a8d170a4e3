import type { AccountTransaction, ValueTransfer } from '@nembra/api-platform-client';
import { areAddressesEqual } from '@nembra/primitives';
import { getKnownTokenMetadata } from '../knownTokens';
import { isNative } from './valueTransfers';

/**
 * A stranger's transaction without the payments from an account that anybody could have made up: a contract may announce
 * any transfer in any name, to plant a look-alike address. A listed token leaves only with the account's permission.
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
