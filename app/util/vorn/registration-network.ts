import { isPositiveInteger } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

/**
 * The network of the last registration on this phone. It selects the stored session without a request to the back end.
 */
export type VornRegistrationNetwork = { chainId: number; networkProfile: string };

const getKey = () => `VORN_REGISTRATION_NETWORK_V1:${getVornApiBaseUrl()}`;

/** Never rejects. */
export function storeVornRegistrationNetwork({ chainId, networkProfile }: VornRegistrationNetwork): Promise<void> {
  return KeyValueStorage.setItem(getKey(), JSON.stringify({ chainId, networkProfile })).catch(() => undefined);
}

/** Never rejects: a damaged record reads as undefined. */
export async function getStoredVornRegistrationNetwork(): Promise<VornRegistrationNetwork | undefined> {
  try {
    const { chainId, networkProfile } = JSON.parse((await KeyValueStorage.getItem(getKey())) ?? '{}');
    const isWhole = isPositiveInteger(chainId) && typeof networkProfile === 'string' && networkProfile.trim() !== '';
    return isWhole ? { chainId, networkProfile } : undefined;
  } catch {
    return undefined;
  }
}
