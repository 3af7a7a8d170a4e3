/*
 * Stacks the rows for a transaction that creates a contract, from the simulated changes down to
 * the advanced details. It passes no transaction data on, so each row finds its own.
 */
import { View } from 'react-native';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { ValueRow } from '../rows/ValueRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs } from '../testIds';

/** A contract deployment, which has no recipient: shows who pays for it, the network and the code. */
export function ContractDeploymentInfo() {
  // The advanced details start open here, since without a recipient the code is the main thing
  // left to check.
  return (
    <View testID={ConfirmationInfoComponentIDs.CONTRACT_DEPLOYMENT}>
      <SimulationDetails />
      <RequestOriginRow />
      <ValueRow />
      <NetworkFeeDetailsRow />
      <ConfirmationNetworkRow />
      <FromRow />
      <AdvancedDetailsSection startsOpen />
    </View>
  );
}
