import { type Hex, isSameHex } from '@nembra/primitives';
import { type EventArguments, getEvents, getEventTokenIds, type TokenEvent } from './events';
import { getBestLoggedChange } from './getBestLoggedChange';
import type { SimulationResponse } from './simulateTransactions';

/** Chains whose coin is a token as well log every payment of it there, the network's own fee too. */
const COIN_CONTRACTS = ['0x3600000000000000000000000000000000000000', '0x000000000000000000000000000000000000800a'];

/** `id` is that of an item; a fungible token has none. */
export type LoggedLoss = { address: Hex; id?: Hex; amount: bigint };

/**
 * The tokens and items that an account has less of after a simulation, by what their contracts have logged. Coins only
 * where they are asked for.
 */
export function getLoggedLosses(
  response: SimulationResponse,
  owner: Hex,
  { withCoins = false }: { withCoins?: boolean } = {},
): LoggedLoss[] {
  const isOwners = ({ from, to }: EventArguments) => isSameHex(from, owner) || isSameHex(to, owner);
  const byContract = new Map<string, TokenEvent[]>();
  for (const event of getEvents(response).filter(({ args }) => isOwners(args))) {
    const address = event.contractAddress.toLowerCase();
    if (!withCoins && COIN_CONTRACTS.includes(address)) continue;
    byContract.set(address, [...(byContract.get(address) ?? []), event]);
  }
  return [...byContract].flatMap(([address, events]) =>
    [...new Set(events.flatMap(getEventTokenIds))].flatMap((id) => {
      const change = getBestLoggedChange(events, { owner, id });
      return change < 0n ? [{ address: address as Hex, ...(id && { id }), amount: -change }] : [];
    }),
  );
}
