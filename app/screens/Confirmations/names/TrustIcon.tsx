import { Icon } from '@nembra/design-system';
import { areAddressesEqual } from '@nembra/primitives';
import { readApproval } from '@nembra/transaction-controller';
import { ResultType } from '~/constants/securityAlerts';
import { useSecurityAlertResponse } from '../alerts/security/useSecurityAlertResponse';
import { readTransfer } from '../request/readTransfer';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { getPermit } from '../typedData/permits';
import { getTrustSignalIcon, TrustSignalDisplayState } from './trustSignals';

/** The mark beside an address. `state` is what its name alone says; a verdict on the request outweighs it. */
export function TrustIcon({ address, state }: { address: string; state: TrustSignalDisplayState }) {
  const icon = getTrustSignalIcon(useFlaggedState(address) ?? state);
  return icon ? <Icon {...icon} size="sm" testID="trust-signal-icon" /> : null;
}

/** A verdict falls on whoever would gain by the transaction, not on the token or the user's own account. */
function useFlaggedState(address: string): TrustSignalDisplayState | undefined {
  const transaction = useTransactionMetadataRequest();
  const verdict = useSecurityAlertResponse().securityAlertResponse?.result_type;
  const permit = getPermit(useSignatureRequest());
  const gainer =
    readTransfer(transaction)?.recipient ?? readApproval(transaction?.txParams)?.spender ?? permit?.spender;
  if (!gainer || !areAddressesEqual(gainer, address)) return undefined;
  if (verdict === ResultType.Malicious) return TrustSignalDisplayState.Malicious;
  return verdict === ResultType.Warning ? TrustSignalDisplayState.Warning : undefined;
}
