import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIsAccountTreeSyncingInProgress } from '~/selectors/accountTreeController';

/** Whether accounts are changing by themselves just now, and what to say meanwhile. */
export function useAccountsOperationsLoadingStates() {
  const isAccountSyncingInProgress = useSelector(selectIsAccountTreeSyncingInProgress);
  return {
    areAnyOperationsLoading: isAccountSyncingInProgress,
    isAccountSyncingInProgress,
    loadingMessage: isAccountSyncingInProgress ? strings('multichain_accounts.syncing') : undefined,
  };
}
