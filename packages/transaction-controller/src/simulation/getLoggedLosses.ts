import { type Hex, isSameHex } from '@nembra/primitives';
import { type EventArguments, getEvents, getEventTokenIds, type TokenEvent } from './events';
import { getBestLoggedChange } from './getBestLoggedChange';
import type { SimulationResponse } from './simulateTransactions';

/** On some chains the coin is also a token, whose contract logs every payment, including the network's fee. */
const COIN_CONTRACTS = ['0x3600000000000000000000000000000000000000', '0x000000000000000000000000000000000000800a'];

/** `id` is set for an item; a fungible token has none. */
export type LoggedLoss = { address: Hex; id?: Hex; amount: bigint };

/**
 * The tokens and items that leave an account in a simulation, by the contracts' logs. Coins are included only on
 * request.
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
