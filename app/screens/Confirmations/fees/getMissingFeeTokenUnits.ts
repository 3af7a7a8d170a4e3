import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { GasFeeToken, TransactionMeta } from '@nembra/transaction-controller';
import { readTransfer } from '../request/readTransfer';

/** How much of a token is missing for the fee plus the amount of it that the transaction spends. */
export function getMissingFeeTokenUnits(transaction: TransactionMeta, token: GasFeeToken): bigint {
  const missing = BigInt(token.amount) + getSpentUnits(transaction, token.tokenAddress) - BigInt(token.balance);
  return missing > 0n ? missing : 0n;
}

/** A payment's data say what it spends. Of any other call, such as a deposit, only the simulation knows. */
function getSpentUnits(transaction: TransactionMeta, tokenAddress: Hex): bigint {
  const transfer = readTransfer(transaction);
  if (transfer) return areAddressesEqual(transfer.tokenAddress, tokenAddress) ? transfer.amount : 0n;
  const change = transaction.simulationData?.tokenBalanceChanges.find(({ address }) =>
    areAddressesEqual(address, tokenAddress),
  );
  return change?.isDecrease ? BigInt(change.difference) : 0n;
}
