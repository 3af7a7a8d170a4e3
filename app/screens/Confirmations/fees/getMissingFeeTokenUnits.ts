import { areAddressesEqual } from '@nembra/primitives';
import type { GasFeeToken, TransactionMeta } from '@nembra/transaction-controller';
import { readTransfer } from '../request/readTransfer';

/** How much of a token is missing for the fee plus the amount of it that the transaction sends. */
export function getMissingFeeTokenUnits(transaction: TransactionMeta, token: GasFeeToken): bigint {
  const transfer = readTransfer(transaction);
  const isSent = transfer && areAddressesEqual(transfer.tokenAddress, token.tokenAddress);
  const missing = BigInt(token.amount) + (isSent ? transfer.amount : 0n) - BigInt(token.balance);
  return missing > 0n ? missing : 0n;
}
