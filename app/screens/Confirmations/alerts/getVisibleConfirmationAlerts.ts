/*
 * Filters a list of alerts by key, dropping the trust and security ones on request and keeping the
 * order of the rest.
 */
import { type Alert, AlertKeys } from './types';

const TRUST_AND_SECURITY_KEYS: readonly string[] = [
  AlertKeys.AddressPoisoning,
  AlertKeys.AddressTrustSignalMalicious,
  AlertKeys.AddressTrustSignalWarning,
  AlertKeys.BatchedUnusedApprovals,
  AlertKeys.Blockaid,
  AlertKeys.BurnAddress,
  AlertKeys.DomainMismatch,
  AlertKeys.FirstTimeInteraction,
  AlertKeys.OriginTrustSignalMalicious,
  AlertKeys.OriginTrustSignalWarning,
  AlertKeys.TokenContractAddress,
  AlertKeys.TokenTrustSignalMalicious,
  AlertKeys.TokenTrustSignalWarning,
];
/**
 * Keys that carry a suffix after the underscore would slip past the exact comparison with the list
 * above, so they are matched by their beginning.
 */
const PER_ADDRESS_PREFIXES = [`${AlertKeys.AddressTrustSignalMalicious}_`, `${AlertKeys.AddressTrustSignalWarning}_`];

/** With `hide`, leaves out the alerts about the trustworthiness of sites and addresses. */
export function getVisibleConfirmationAlerts<Entry extends Pick<Alert, 'key'>>(
  alerts: Entry[],
  hide: boolean,
): Entry[] {
  // The caller gets its own array back here, not a copy.
  if (!hide) return alerts;
  return alerts.filter(
    ({ key }) =>
      !TRUST_AND_SECURITY_KEYS.includes(key) && !PER_ADDRESS_PREFIXES.some((prefix) => key.startsWith(prefix)),
  );
}
