import { createHash } from 'node:crypto';
import type { SocialIdentity } from '../social-auth';

/** A user's name in the key network, the same for all connections of a group. */
export function nameUser({ userId, connectionId, group }: SocialIdentity, network = 'mainnet'): string {
  const name = JSON.stringify([network, group ?? connectionId, userId]);
  return createHash('sha256').update(name).digest('hex');
}
