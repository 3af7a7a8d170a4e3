import { isObject, tryParseJson } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

type VornContracts = Pick<VornPublicConfig, 'chainHex' | 'exchangeAddress' | 'stakingAddress'>;

const getKey = () => `VORN_CONTRACTS_V1:${getVornApiBaseUrl()}`;

/** The programme's contracts from the last configuration, which may be from an earlier run of the app. */
export function getVornContracts(): Partial<VornContracts> {
  const stored = tryParseJson(KeyValueStorage.getItemSync(getKey()) ?? '');
  return isObject(stored) ? stored : {};
}

export function storeVornContracts({ chainHex, exchangeAddress, stakingAddress }: VornContracts): void {
  KeyValueStorage.setItemSync(getKey(), JSON.stringify({ chainHex, exchangeAddress, stakingAddress }));
}
