import { Icon } from '@nembra/design-system';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { getTrustSignalIcon } from './trustSignals';
import { useOriginTrustSignals } from './useOriginTrustSignals';

export function OriginTrustIcon() {
  const icon = getTrustSignalIcon(useOriginTrustSignals(useConfirmationRequest().origin).state);
  return icon ? <Icon {...icon} testID="trust-signal-icon" /> : null;
}
