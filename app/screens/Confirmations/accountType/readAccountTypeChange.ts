/*
 * Derives the change of account type from a transaction's authorization list, for views that
 * describe it.
 */
import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { EIP_7702_REVOKE_ADDRESS } from '~/hooks/useEIP7702Accounts';

export type AccountTypeChange = {
  delegationAddress: Hex;
  isDowngrade: boolean;
  /** Whether the transaction does nothing else. */
  isAlone: boolean;
};

export function readAccountTypeChange(transaction: TransactionMeta | undefined): AccountTypeChange | undefined {
  if (!transaction) return undefined;
  const { authorizationList, data, from, to } = transaction.txParams;
  // An authorization that arrives signed belongs to another account.
  const own = authorizationList?.find(({ r }) => !r) ?? authorizationList?.[0];
  // Reached when the list is absent or empty, as the fallback to the first entry covers a list
  // where all are signed.
  if (!own) return undefined;
  // A transaction from an account to itself with data '0x' is alone; the same one with data '0x12'
  // is not.
  return {
    delegationAddress: own.address,
    isDowngrade: areAddressesEqual(own.address, EIP_7702_REVOKE_ADDRESS),
    isAlone: areAddressesEqual(from, to) && (!data || data === '0x'),
  };
}
