import type { Hex } from '@nembra/primitives';
import { ROOT_AUTHORITY } from './typedData';
import type { Caveat, UnsignedDelegation } from './types';

type DelegationTerms = { from: Hex; to: Hex; caveats: Caveat[]; salt?: Hex };

/** The salt is random by default, because the manager counts the uses of equal delegations together. */
export function createDelegation({ from, to, caveats, salt = createSalt() }: DelegationTerms): UnsignedDelegation {
  return { delegate: to, delegator: from, authority: ROOT_AUTHORITY, caveats, salt };
}

const createSalt = (): Hex => `0x${crypto.randomUUID().replaceAll('-', '')}`;
