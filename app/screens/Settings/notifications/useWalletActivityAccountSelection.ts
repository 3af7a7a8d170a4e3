import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { getAccountChoices, toKey } from './accountChoices';

/** The accounts that cause notifications: the user's latest choices, and the stored state for all others. */
export function useWalletActivityAccountSelection() {
  const { preferences } = useNotificationStoragePreferences();
  const [selection] = useState(getAccountChoices);
  const choices = useSyncExternalStore(selection.subscribe, selection.read);
  const stored = useMemo(() => {
    const accounts = preferences?.walletActivity.accounts ?? [];
    return new Set(accounts.filter(({ enabled }) => enabled).map(({ address }) => toKey(address)));
  }, [preferences]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of any choice requires a new check.
  useEffect(() => selection.settle(stored), [selection, stored, choices]);

  return {
    isOn: (address: string) => choices.get(toKey(address))?.isOn ?? stored.has(toKey(address)),
    choose: (addresses: string[], isOn: boolean) => selection.choose(addresses, isOn),
  };
}
