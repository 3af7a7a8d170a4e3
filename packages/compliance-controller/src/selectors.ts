import { isValidHexAddress } from '@nembra/primitives';
import type { ComplianceControllerState, WalletComplianceStatus } from './types';

type StatusMap = ComplianceControllerState['walletComplianceStatusMap'] | undefined;

/** Finds an Ethereum address in any spelling, and any other only exactly. */
export function getWalletComplianceStatus(statusMap: StatusMap, address: string): WalletComplianceStatus | undefined {
  if (!statusMap) return undefined;
  if (Object.hasOwn(statusMap, address)) return statusMap[address];
  const isHexAddress = (text: string) => isValidHexAddress(text, { allowNonPrefixed: false });
  if (!isHexAddress(address)) return undefined;
  const wanted = address.toLowerCase();
  const key = Object.keys(statusMap).find((known) => isHexAddress(known) && known.toLowerCase() === wanted);
  return key === undefined ? undefined : statusMap[key];
}

export const selectIsWalletBlocked = (address: string) => (state: Partial<ComplianceControllerState>) =>
  getWalletComplianceStatus(state.walletComplianceStatusMap, address)?.blocked ?? false;

export const selectAreAnyWalletsBlocked =
  (addresses: readonly string[]) => (state: Partial<ComplianceControllerState>) =>
    addresses.some((address) => selectIsWalletBlocked(address)(state));
