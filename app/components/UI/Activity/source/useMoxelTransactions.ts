import { type ActivityItem, mapKeyringTransaction } from '@nembra/activity-formatting';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { useMutation } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { selectKnownHistories, selectNonEvmTransactions } from '~/selectors/multichainTransactionsController';
import type { RootState } from '~/store/types';
import type { ActivitySource } from '../tables';
import { useWithoutMaliciousTokens } from './useWithoutMaliciousTokens';

const selectMoxelAccounts = createSelector([selectSelectedAccountGroupInternalAccounts], (accounts) =>
  accounts.filter(({ metadata }) => metadata.moxel),
);

// Cached by transaction, because a row is redrawn whenever its item is a new object.
const items = new WeakMap<KeyringTransaction, ActivityItem>();

const selectItems = createSelector(
  [selectMoxelAccounts, selectNonEvmTransactions],
  (accounts, transactions): readonly ActivityItem[] =>
    accounts
      .flatMap(({ id, address }) =>
        Object.values(transactions[id] ?? {}).flatMap((entry) =>
          entry.transactions.map((transaction) => {
            const item =
              items.get(transaction) ?? mapKeyringTransaction(transaction, { address, toldAt: entry.lastUpdated });
            items.set(transaction, item);
            return item;
          }),
        ),
      )
      .sort((one, other) => other.timestamp - one.timestamp),
);

/** The activity of the selected account group on non-EVM chains. Older items are loaded for `chainId`, or for all. */
export function useMoxelTransactions(_address: string | undefined, chainId?: string): ActivitySource {
  const accounts = useSelector((state: RootState) => selectMoxelAccounts(state));
  const histories = useSelector(selectKnownHistories);
  const unfinished = accounts.filter(
    ({ id, scopes }) => histories[id]?.next && (!chainId || scopes.some((scope) => scope === chainId)),
  );
  const older = useMutation({
    mutationFn: async () => {
      const { MultichainTransactionsController } = EngineHolder.context;
      const load = ({ id }: (typeof unfinished)[number]) => MultichainTransactionsController.loadOlderTransactions(id);
      const answers = await Promise.allSettled(unfinished.map(load));
      // A chain that does not answer does not keep back the others.
      if (answers.every(({ status }) => status === 'rejected')) throw new Error('No chain has answered');
    },
    networkMode: 'always',
    retry: false,
  });
  return {
    items: useWithoutMaliciousTokens(useSelector(selectItems)),
    older:
      unfinished.length > 0
        ? {
            isLoading: older.isPending,
            hasFailed: older.isError,
            load: older.mutate,
            completeSince: Math.max(...unfinished.map(({ id }) => histories[id]!.since * SECOND)),
          }
        : undefined,
    refresh() {
      older.reset();
      const { MultichainTransactionsController } = EngineHolder.context;
      return Promise.all(accounts.map(({ id }) => MultichainTransactionsController.updateTransactionsForAccount(id)));
    },
  };
}
