import { useEffect, useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectInternalAccounts } from '~/selectors/accountsController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { selectIsAccountRead } from './valueKnowledge';

/**
 * Loads accounts that have not been read since the app started, or not on all enabled networks: the background refresh
 * may be minutes away.
 */
export function useFirstBalances(): void {
  const accounts = useSelector(selectInternalAccounts);
  const { getState } = useStore<RootState>();
  const asked = useRef(new Set<string>());

  useEffect(() => {
    const { AssetsController, PreferencesController } = EngineHolder.context;
    // A request for several accounts at once tells the service that they have one owner.
    if (!PreferencesController.state.isMultiAccountBalancesEnabled) return;
    const isRead = (id: string) =>
      Object.values(AssetsController.state.balanceStatus[id] ?? {}).includes('fresh') &&
      selectIsAccountRead(getState(), id);
    const unread = accounts.filter(({ id }) => !isRead(id) && !asked.current.has(id));
    if (unread.length === 0) return;
    for (const { id } of unread) asked.current.add(id);
    AssetsController.getAssets(unread).catch((error) => AppLogger.log('New accounts could not be read', error));
  }, [accounts, getState]);
}
