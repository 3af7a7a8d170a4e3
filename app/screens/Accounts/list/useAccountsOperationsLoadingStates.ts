import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIsAccountTreeSyncingInProgress } from '~/selectors/accountTreeController';

/** Whether accounts are being synced or discovered, with the message to show meanwhile. */
export function useAccountsOperationsLoadingStates() {
  const isAccountSyncingInProgress = useSelector(selectIsAccountTreeSyncingInProgress);
  return {
    areAnyOperationsLoading: isAccountSyncingInProgress,
    isAccountSyncingInProgress,
    loadingMessage: isAccountSyncingInProgress ? strings('multichain_accounts.syncing') : undefined,
  };
}
