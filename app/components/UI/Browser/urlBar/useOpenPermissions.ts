/*
 * Works out which account to show for a site and prepares the step to its permissions screen. The
 * permitted addresses of the origin, sorted by last selection, are the basis for the account, its
 * connected flag and the counts sent to analytics.
 */
import { getEthAccounts } from '@nembra/caip25';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { sortAddressesByLastSelected } from '~/core/Permissions';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createAccountPermissionsNavDetails, usePermittedValue } from '~/screens/Permissions';
import { selectInternalAccounts, selectSelectedInternalAccountFormattedAddress } from '~/selectors/accountsController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';

/** The account that a site sees, or would see, and a function that opens the site's permissions. */
export function useOpenPermissions(origin: string | undefined) {
  const navigation = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const selectedAddress = useSelector(selectSelectedInternalAccountFormattedAddress);
  const accountCount = useSelector(selectInternalAccounts).length;
  const networkCount = Object.keys(useSelector(selectEvmNetworkConfigurationsByChainId)).length;
  // The hook inside has to run on every render, so a missing origin is replaced by an empty string
  // and not skipped.
  const connected = sortAddressesByLastSelected([...getEthAccounts(usePermittedValue(origin ?? ''))]);
  // Without a permitted account, this is the one selected in the wallet, which the site does not
  // see yet.
  const address = connected[0] ?? selectedAddress;

  // Sends two events before navigating. `number_of_accounts` differs between them: all accounts in
  // the first, only the connected ones in the second.
  function openPermissions(): void {
    const opened = createEventBuilder(KestlyticsEvents.OPEN_DAPP_PERMISSIONS).addProperties({
      number_of_accounts: accountCount,
      number_of_accounts_connected: connected.length,
      number_of_networks: networkCount + 1,
    });
    trackEvent(opened.build());
    const switched = createEventBuilder(KestlyticsEvents.BROWSER_OPEN_ACCOUNT_SWITCH).addProperties({
      number_of_accounts: connected.length,
    });
    trackEvent(switched.build());
    navigation.navigate(...createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin } } }));
  }

  const account = origin && address ? { address, isConnected: connected.length > 0 } : undefined;
  return { account, openPermissions };
}
