import { type KeyringTransaction, TransactionStatus as MoxelStatus } from '@nembra/keyring-records';
import { type CaipChainId, isSameHex } from '@nembra/primitives';
import { isOnItsWay, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectNonEvmTransactions } from '~/selectors/multichainTransactionsController';
import { selectTransactions } from '~/selectors/transactionController';

const { lendingWithdraw, stakingUnstake } = TransactionType;

/**
 * Whether the account has a pending withdrawal of this type. Until it is mined, the balance still includes its amount:
 * a second withdrawal of everything would fail and still cost its fee.
 */
export function useIsWithdrawing(chainId: string, type: typeof lendingWithdraw | typeof stakingUnstake): boolean {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  return useSelector(selectTransactions).some(
    (one) =>
      one.type === type &&
      isOnItsWay(one.status) &&
      isSameHex(one.chainId, chainId) &&
      isSameHex(one.txParams.from, address),
  );
}

/** Whether an account on Tron has a pending transaction of this type. */
export function useIsTrxPending(
  wanted: KeyringTransaction['type'],
  { chainId, accountId = '' }: { chainId: CaipChainId; accountId?: string },
): boolean {
  const { transactions = [] } = useSelector(selectNonEvmTransactions)[accountId]?.[chainId] ?? {};
  return transactions.some(({ type, status }) => type === wanted && status === MoxelStatus.Submitted);
}
