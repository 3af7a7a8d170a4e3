import { ApprovalType } from '@nembra/primitives';
import { useEffect } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useConfirmationMetricEvents } from '../request/useConfirmationMetricEvents';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { AccountNetworkInfo } from '../rows/AccountNetworkInfo';
import { SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { DecodedStateChangeList } from './DecodedStateChangeList';
import { DelegatedPermissionSummary } from './DelegatedPermissionSummary';
import { getDelegatedPermission } from './delegatedPermissions';
import { InfoSectionOriginAndDetails } from './InfoSectionOriginAndDetails';
import { PermitChangeSummary } from './PermitChangeSummary';
import { getPermit } from './permits';
import { TypedDataMessage } from './TypedDataMessage';
import { useTypedSignSimulationEnabled } from './useTypedSignSimulationEnabled';

/** Typed data: first the effects of the signature, then every field. */
export function TypedSignV3V4() {
  const request = useSignatureRequest();
  const { trackPageViewedEvent } = useConfirmationMetricEvents();
  // The analytics event contains the decoding result, so it waits for that.
  const isDecoding = request?.type === ApprovalType.EthSignTypedData && request.decodingLoading;
  useEffect(() => {
    if (!isDecoding) trackPageViewedEvent();
  }, [isDecoding, trackPageViewedEvent]);
  return (
    <View testID={ConfirmationInfoComponentIDs.SIGN_TYPED_DATA_V3V4}>
      <AccountNetworkInfo />
      <TypedSignV3V4Simulation />
      <InfoSectionOriginAndDetails />
      <TypedDataMessage />
    </View>
  );
}

/** A permit is read locally: the decoding service's answer must not replace what is signed. */
function TypedSignV3V4Simulation() {
  const request = useSignatureRequest();
  const isEnabled = useTypedSignSimulationEnabled();
  if (!request) return null;
  const delegated = getDelegatedPermission(request);
  if (delegated) return <DelegatedPermissionSummary permission={delegated} />;
  if (!isEnabled) return <SimulationWarning text={strings('confirm.decoded.unchecked')} />;
  const permit = getPermit(request);
  return permit ? <PermitChangeSummary permit={permit} /> : <DecodedStateChangeList />;
}
