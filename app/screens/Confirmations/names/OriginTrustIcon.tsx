import { Icon } from '@nembra/design-system';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { getTrustSignalIcon } from './trustSignals';
import { useOriginTrustSignals } from './useOriginTrustSignals';

/** The mark beside the name of the site that asks. */
export function OriginTrustIcon() {
  const icon = getTrustSignalIcon(useOriginTrustSignals(useConfirmationRequest().origin).state);
  return icon ? <Icon {...icon} testID="trust-signal-icon" /> : null;
}
