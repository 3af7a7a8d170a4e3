import { selectAccountGroupById } from '~/selectors/accountTreeController';
import { selectBalanceStatus } from '~/selectors/assets/assetsState';
import { selectPricesUpdatedAt } from '~/selectors/assets/holdingsStatus';
import type { RootState } from '~/store/types';

/** Whether a group has been read and priced, so that a worth of zero means that it holds nothing. */
export function selectIsValued(state: RootState, groupId: string): boolean {
  const accountIds = selectAccountGroupById(state, groupId)?.accounts ?? [];
  const isRead = accountIds.some((id) => Object.values(selectBalanceStatus(state)[id] ?? {}).includes('fresh'));
  return isRead && selectPricesUpdatedAt(state) !== undefined;
}
