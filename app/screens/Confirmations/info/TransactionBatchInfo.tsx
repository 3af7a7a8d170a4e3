/*
 * Shows a batch that leaves the account as several transactions. The simulated changes, a warning
 * and the fee stand together at the top, followed by the steps and the rows about the request. The
 * data come from the batch itself, passed in as a prop, not from a single transaction's metadata.
 */
import type { TransactionBatchMeta } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { SimulatedChanges } from '../simulation/SimulationDetails';
import { SimulationDetailsLayout, SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { BatchedCalls } from './BatchedCalls';

/** A batch whose calls are sent one by one, as separate transactions. */
export function TransactionBatchInfo({ batch }: { batch: TransactionBatchMeta }) {
  const { chainId, from, simulationData, transactions } = batch;
  // The calls go to BatchedCalls without isAtomic, so their spending caps get no edit button. Each
  // entry wraps its call in params, which is unpacked first.
  return (
    <View testID={ConfirmationInfoComponentIDs.TRANSACTION_BATCH}>
      <SimulationDetailsLayout>
        <SimulatedChanges data={simulationData} />
        <SimulationWarning text={strings('simulation_details.one_by_one')} />
        <NetworkFeeDetailsRow disableUpdate />
      </SimulationDetailsLayout>
      <BatchedCalls chainId={chainId} from={from} calls={transactions.map(({ params }) => params)} />
      <RequestOriginRow />
      <ConfirmationNetworkRow />
      <FromRow />
    </View>
  );
}
