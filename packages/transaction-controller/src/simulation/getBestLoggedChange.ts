import { type Hex, isSameHex } from '@nembra/primitives';
import type { TokenEvent } from './events';

/**
 * The highest gain, or the lowest loss, that the events of one contract allow for the owner. A worse balance is no
 * contradiction: a token may take a fee that it does not log, and the user has to see it.
 */
export function getBestLoggedChange(events: TokenEvent[], { owner, id }: { owner: Hex; id?: Hex }): bigint {
  let [transferred, wrapped] = [0n, 0n];
  for (const event of events) {
    const amount = getLoggedAmount(event, id);
    const change = (isSameHex(event.args.to, owner) ? amount : 0n) - (isSameHex(event.args.from, owner) ? amount : 0n);
    if (event.name.startsWith('Transfer')) transferred += change;
    else wrapped += change;
  }
  // Some wrapped coins also log a withdrawal as a transfer, which must not count twice.
  const isLoggedTwice = wrapped < 0n && events.some(({ args }) => isBurn(args));
  return transferred + (isLoggedTwice ? 0n : wrapped);
}

const isBurn = ({ to }: TokenEvent['args']) => to !== undefined && BigInt(to) === 0n;

/** How much of a token, or of an item with this id, an event moves. */
export function getLoggedAmount({ args }: TokenEvent, id: Hex | undefined): bigint {
  if (args.tokenId) return args.tokenId === id ? 1n : 0n;
  if (!args.ids) return args.id === id ? BigInt(args.value ?? 0) : 0n;
  return args.ids.reduce((sum, other, index) => (other === id ? sum + BigInt(args.values?.[index] ?? 0) : sum), 0n);
}
