import { View } from 'react-native';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { AccountNetworkInfo } from '../rows/AccountNetworkInfo';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { DecodedStateChangeList } from './DecodedStateChangeList';
import { InfoSectionOriginAndDetails } from './InfoSectionOriginAndDetails';
import { PermitChangeSummary } from './PermitChangeSummary';
import { getPermit } from './permits';
import { TypedDataMessage } from './TypedDataMessage';
import { useTypedSignSimulationEnabled } from './useTypedSignSimulationEnabled';

/** Typed data: first what signing them lets happen, and then every field of them. */
export function TypedSignV3V4() {
  return (
    <View testID={ConfirmationInfoComponentIDs.SIGN_TYPED_DATA_V3V4}>
      <AccountNetworkInfo />
      <TypedSignV3V4Simulation />
      <InfoSectionOriginAndDetails />
      <TypedDataMessage />
    </View>
  );
}

/** A permit is read here: whatever a service makes of it cannot take the place of what is signed. */
function TypedSignV3V4Simulation() {
  const request = useSignatureRequest();
  const isEnabled = useTypedSignSimulationEnabled();
  if (!request || !isEnabled) return null;
  const permit = getPermit(request);
  return permit ? <PermitChangeSummary permit={permit} /> : <DecodedStateChangeList />;
}
