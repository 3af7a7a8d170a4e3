import { type ActivityItem, mapKeyringTransaction } from '@nembra/activity-formatting';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { selectNonEvmTransactions } from '~/selectors/multichainTransactionsController';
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

/** The activity of the selected account group on non-EVM chains. */
export function useMoxelTransactions(): ActivitySource {
  const accounts = useSelector((state: RootState) => selectMoxelAccounts(state));
  const refresh = useCallback(() => {
    const { MultichainTransactionsController } = EngineHolder.context;
    return Promise.all(accounts.map(({ id }) => MultichainTransactionsController.updateTransactionsForAccount(id)));
  }, [accounts]);
  return { items: useWithoutMaliciousTokens(useSelector(selectItems)), refresh };
}
