/*
 * Lays out a contract call, either a single one or a batch sent as one transaction. Approvals and
 * simulated changes come first in both cases, and the network, the sender and the advanced details
 * come last. What lies between depends on whether the transaction has nested calls.
 */
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { AccountTypeChangeRow } from '../accountType/AccountTypeChangeRow';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { CallApprovals } from '../approvals/CallApprovals';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { Name } from '../names/Name';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { InfoRowDivider } from '../rows/InfoSection';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { ValueRow } from '../rows/ValueRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { BatchedCalls } from './BatchedCalls';

export function ContractCallInfo() {
  // Expects a transaction request, so this view must not be rendered for signatures or for batches
  // sent one by one.
  const { chainId, nestedTransactions, txParams } = useTransactionMetadataOrThrow();
  // With nested calls, the contract and value rows are left out because each step shows its own,
  // and the fee moves above the steps. Without them, the fee comes after the contract, and the
  // value row appears only above zero: a missing value or "0x0" hides it. Both fee branches test
  // the same condition in opposite ways, so the fee is shown exactly once.
  return (
    <View testID={ConfirmationInfoComponentIDs.CONTRACT_INTERACTION}>
      <CallApprovals call={txParams} />
      <SimulationDetails />
      {/* The fee comes first: below many steps it would be overlooked. */}
      {nestedTransactions ? (
        <>
          <NetworkFeeDetailsRow />
          <InfoRowDivider />
        </>
      ) : null}
      {nestedTransactions ? (
        <BatchedCalls chainId={chainId} from={txParams.from} calls={nestedTransactions} isAtomic />
      ) : null}
      <AccountTypeChangeRow />
      <RequestOriginRow />
      {txParams.to && !nestedTransactions ? (
        <AlertRow field={RowAlertKey.InteractingWith} label={strings('confirm.label.interacting_with')}>
          <Name address={txParams.to} isContract />
        </AlertRow>
      ) : null}
      {nestedTransactions ? null : (
        <>
          {BigInt(txParams.value ?? 0) > 0n ? <ValueRow /> : null}
          <NetworkFeeDetailsRow />
        </>
      )}
      <ConfirmationNetworkRow />
      <FromRow />
      <AdvancedDetailsSection />
    </View>
  );
}
