/*
 * Stacks the shared confirmation parts for a claim and passes them no transaction, so AccountRow
 * finds it by itself. The account under the claiming-to label is thus the transaction's sender, or
 * the selected account while there is no transaction.
 */
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import {
  ConfirmationInfoComponentIDs,
  ConfirmationNetworkRow,
  HeroRow,
  InfoRowDivider,
  InfoSection,
  NetworkFeeDetailsRow,
  SimulationDetails,
} from '~/screens/Confirmations';
import { AccountRow } from './AccountRow';

/** Confirmation of a kUSD claim: the amount, the recipient and the fee. */
export function KusdClaimInfo() {
  return (
    <View testID={ConfirmationInfoComponentIDs.KUSD_CLAIM}>
      <HeroRow />
      <SimulationDetails />
      <InfoSection>
        <AccountRow label={strings('stake.claiming_to')} />
        <InfoRowDivider />
        <ConfirmationNetworkRow />
      </InfoSection>
      <NetworkFeeDetailsRow disableUpdate />
    </View>
  );
}
