import { Icon } from '@nembra/design-system';
import { areAddressesEqual, toEvmCaipChainId } from '@nembra/primitives';
import { readApproval } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { ResultType } from '~/constants/securityAlerts';
import { selectAddressScanResults } from '~/selectors/phishingController';
import { useSecurityAlertResponse } from '../alerts/security/useSecurityAlertResponse';
import { readTransfer } from '../request/readTransfer';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { getBeneficiary } from '../typedData/signedDeals';
import { getTrustSignalIcon, TrustSignalDisplayState } from './trustSignals';

/** The trust icon beside an address. `state` comes from its name alone; a verdict on the request takes precedence. */
export function TrustIcon({ address, state }: { address: string; state: TrustSignalDisplayState }) {
  const icon = getTrustSignalIcon(useFlaggedState(address) ?? state);
  return icon ? <Icon {...icon} size="sm" testID="trust-signal-icon" /> : null;
}

/**
 * The verdict on the address itself. A verdict on the request applies to the address that would profit, not to the
 * token.
 */
function useFlaggedState(address: string): TrustSignalDisplayState | undefined {
  const transaction = useTransactionMetadataRequest();
  const { chainId } = useConfirmationRequest();
  const scanned = useSelector(selectAddressScanResults);
  const verdict = useSecurityAlertResponse().securityAlertResponse?.result_type;
  const beneficiary = getBeneficiary(useSignatureRequest());
  const gainer = readTransfer(transaction)?.recipient ?? readApproval(transaction?.txParams)?.spender ?? beneficiary;
  const ofRequest = areAddressesEqual(gainer, address) ? verdict : undefined;
  const ofAddress =
    chainId && scanned?.[`${toEvmCaipChainId(chainId)}:${address.toLowerCase()}`]?.scanResult.resultType;
  const verdicts: unknown[] = [ofRequest, ofAddress];
  if (verdicts.includes(ResultType.Malicious)) return TrustSignalDisplayState.Malicious;
  return verdicts.includes(ResultType.Warning) ? TrustSignalDisplayState.Warning : undefined;
}
