import { View } from 'react-native';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { ValueRow } from '../rows/ValueRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs } from '../testIds';

/** Nobody receives it: what counts is who pays for the new contract, where, and of what it is made. */
export function ContractDeploymentInfo() {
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
