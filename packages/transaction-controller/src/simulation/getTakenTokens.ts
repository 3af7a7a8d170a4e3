import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import type { TakenToken } from '../types';
import { SimulationError } from './errors';
import { getEventTokenIds, type TokenEvent } from './events';
import { getLoggedAmount } from './getBestLoggedChange';

const MOST_TAKEN = 500;

/**
 * The tokens that leave the user's other accounts, by the contracts' logs. Such an account may have allowed the sender
 * to take them.
 */
export function getTakenTokens(
  events: TokenEvent[],
  { sender, ownAddresses }: { sender: Hex; ownAddresses: readonly Hex[] },
): TakenToken[] {
  const others = new Set(ownAddresses.map((address) => address.toLowerCase()));
  const taken = events.flatMap((event) => {
    const { from: owner, to: recipient } = event.args;
    if (!owner || !recipient || !others.has(owner) || isSameHex(owner, sender)) return [];
    const { contractAddress: address, tokenStandard: standard } = event;
    return [...new Set(getEventTokenIds(event))].map((id) => {
      const amount = toHex(getLoggedAmount(event, id));
      return { address, standard, ...(id && { id }), amount, owner, recipient };
    });
  });
  if (taken.length > MOST_TAKEN) throw new SimulationError('Too many tokens move');
  return taken;
}
