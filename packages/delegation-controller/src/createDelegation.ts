import type { Hex } from '@nembra/primitives';
import { ROOT_AUTHORITY } from './typedData';
import type { Caveat, UnsignedDelegation } from './types';

/** The salt is random, because the manager counts the uses of equal delegations together. */
export function createDelegation({ from, to, caveats }: { from: Hex; to: Hex; caveats: Caveat[] }): UnsignedDelegation {
  const salt: Hex = `0x${crypto.randomUUID().replaceAll('-', '')}`;
  return { delegate: to, delegator: from, authority: ROOT_AUTHORITY, caveats, salt };
}
