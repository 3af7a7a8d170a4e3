import { useSelector } from 'react-redux';
import { syncAccountsWithUserStorage, syncContactsWithUserStorage } from '~/actions/identity';
import { selectShouldSyncAccounts, selectShouldSyncContacts } from './conditions';

export const useShouldDispatchAccountSyncing = () => useSelector(selectShouldSyncAccounts);
export const useShouldDispatchContactSyncing = () => useSelector(selectShouldSyncContacts);

export function useAccountSyncing() {
  const shouldDispatchAccountSyncing = useShouldDispatchAccountSyncing();
  return {
    shouldDispatchAccountSyncing,
    dispatchAccountSyncing(): void {
      if (shouldDispatchAccountSyncing) void syncAccountsWithUserStorage();
    },
  };
}

export function useContactSyncing() {
  const shouldDispatchContactSyncing = useShouldDispatchContactSyncing();
  return {
    shouldDispatchContactSyncing,
    dispatchContactSyncing(): void {
      if (shouldDispatchContactSyncing) void syncContactsWithUserStorage();
    },
  };
}
