import { isPositiveInteger } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

/** Where wallets of this phone last registered: it tells which stored session counts, without asking the back end. */
export type VornRegistrationNetwork = { chainId: number; networkProfile: string };

const getKey = () => `VORN_REGISTRATION_NETWORK_V1:${getVornApiBaseUrl()}`;

/** Never fails. */
export function storeVornRegistrationNetwork({ chainId, networkProfile }: VornRegistrationNetwork): Promise<void> {
  return KeyValueStorage.setItem(getKey(), JSON.stringify({ chainId, networkProfile })).catch(() => undefined);
}

/** Never fails: a damaged record reads as none. */
export async function getStoredVornRegistrationNetwork(): Promise<VornRegistrationNetwork | undefined> {
  try {
    const { chainId, networkProfile } = JSON.parse((await KeyValueStorage.getItem(getKey())) ?? '{}');
    const isWhole = isPositiveInteger(chainId) && typeof networkProfile === 'string' && networkProfile.trim() !== '';
    return isWhole ? { chainId, networkProfile } : undefined;
  } catch {
    return undefined;
  }
}
