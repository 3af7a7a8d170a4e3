import type { TraceAttributes } from '@nembra/controller-host';
import type { ReduxService } from '~/core/redux/ReduxService';

type RootState = ReturnType<typeof ReduxService.store.getState>;

/** Properties of the wallet that affect how long a step takes. */
export function getTraceTags({ engine, user }: Partial<RootState>): TraceAttributes {
  const { AccountsController, ApprovalController, TransactionController } = engine?.backgroundState ?? {};
  const [pendingApproval] = Object.values(ApprovalController?.pendingApprovals ?? {});
  return {
    'wallet.account_count': Object.keys(AccountsController?.internalAccounts.accounts ?? {}).length,
    'wallet.transaction_count': TransactionController?.transactions.length ?? 0,
    'wallet.unlocked': user?.userLoggedIn ?? false,
    ...(pendingApproval && { 'wallet.pending_approval': pendingApproval.type }),
  };
}
