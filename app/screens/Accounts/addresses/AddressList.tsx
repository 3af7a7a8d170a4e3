/*
 * Shows the addresses of one account group, network by network. The route's parameters name the
 * group; accounts, network configurations and the test network preference come from the store.
 * `listGroupAddresses` joins these into rows, which the list component searches and draws. The QR
 * button of a row leads on to the QR code screen for the same group and that row's chain.
 */
import { Screen, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectInternalAccountsOfGroup } from '~/selectors/accountTreeController';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { useAnalytics } from '~/util/analytics';
import { getAddressListViewedAccountType, trackAddressListViewed } from '../analytics';
import { AddressListIds } from '../testIds';
import { listGroupAddresses } from './listGroupAddresses';
import { MultichainAddressRowsList } from './MultichainAddressRowsList';
import { type AddressListParams, createShareAddressQRNavigationDetails } from './navigationDetails';
import { useBackupReminder } from './useBackupReminder';

export function AddressList() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const { groupId, title, source, onLoad } = useRoute().params as AddressListParams;
  const { trackEvent, createEventBuilder } = useAnalytics();
  const selectAccountsOfGroup = useSelector(selectInternalAccountsOfGroup);
  // The selector yields a function, so the lookup by group happens here. Memoizing it avoids
  // repeating the lookup on renders where neither input has changed.
  const accounts = useMemo(() => selectAccountsOfGroup(groupId), [selectAccountsOfGroup, groupId]);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  const showsTestNetworks = useSelector(selectShowTestNetworks);
  const addresses = useMemo(
    () => listGroupAddresses({ accounts, networks, showsTestNetworks }),
    [accounts, networks, showsTestNetworks],
  );

  useBackupReminder();

  // A ref rather than state, since setting it must not cause another render. It lasts as long as
  // the screen stays mounted.
  const hasLoaded = useRef(false);
  useEffect(() => {
    // The effect runs again whenever a dependency changes, for example when `accounts` updates.
    // Without this check, such a run would call `onLoad` again and count another view. The event
    // therefore carries the account type found on the first run.
    if (hasLoaded.current) return;
    hasLoaded.current = true;
    onLoad?.();
    trackAddressListViewed(trackEvent, createEventBuilder, {
      source,
      account_type: getAddressListViewedAccountType(accounts),
    });
  }, [onLoad, trackEvent, createEventBuilder, source, accounts]);

  return (
    <Screen
      onBack={navigation.goBack}
      backButtonProps={{ testID: AddressListIds.GO_BACK }}
      isScrollable={false}
      hasGutter={false}
    >
      <View style={tw('px-6 pb-6')}>
        <Text variant={TextVariant.HeadingLg} accessibilityRole="header" numberOfLines={4}>
          {title}
        </Text>
      </View>
      <MultichainAddressRowsList
        addresses={addresses}
        onShowQrCode={({ chainId }) =>
          // When a QR code screen opened this list, `pop` returns to it instead of opening another.
          navigation.navigate(...createShareAddressQRNavigationDetails({ groupId, chainId }), { pop: true })
        }
      />
    </Screen>
  );
}
