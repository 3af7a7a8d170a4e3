/*
 * Lays out the confirmation of a transaction that switches the account type: account and network,
 * the change itself, the fee and the advanced details.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { useConfirmationMetricEvents } from '../request/useConfirmationMetricEvents';
import { AccountNetworkInfo } from '../rows/AccountNetworkInfo';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { AccountTypeChangeRow } from './AccountTypeChangeRow';

export function SwitchAccountType() {
  const { trackPageViewedEvent } = useConfirmationMetricEvents();
  // Runs after mounting and again if the callback's identity changes. React takes whatever the
  // callback returns as the effect's cleanup.
  useEffect(trackPageViewedEvent, [trackPageViewedEvent]);
  return (
    <View testID={ConfirmationInfoComponentIDs.SWITCH_ACCOUNT_TYPE}>
      <AccountNetworkInfo />
      <AccountTypeChangeRow />
      <NetworkFeeDetailsRow />
      <AdvancedDetailsSection />
    </View>
  );
}
