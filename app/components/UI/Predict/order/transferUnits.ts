import { COLLATERAL_TOKEN_DECIMALS } from '@nembra/predict-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { decodeTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';

const UNITS_IN_CENT = 10n ** BigInt(COLLATERAL_TOKEN_DECIMALS - 2);

export const toUnits = (cents: number): bigint => BigInt(cents) * UNITS_IN_CENT;

/** The amount of a payment, in the token's smallest unit. */
export function readTransferUnits({ nestedTransactions = [], txParams }: TransactionMeta): bigint | undefined {
  const transfers = [txParams, ...nestedTransactions]
    .map(({ data }) => data?.toLowerCase())
    .filter((data) => data?.startsWith(TRANSFER_FUNCTION_SIGNATURE));
  const [, amount] = decodeTransferData('transfer', transfers[0] ?? '') ?? [];
  return transfers.length === 1 && amount !== undefined ? BigInt(amount) : undefined;
}
