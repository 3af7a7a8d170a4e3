/*
 * Answers the token route with whatever `listAssets` finds for the chain id, converted to a
 * number; the other scenarios give an empty list or an object in place of a list.
 */
import type { Backend, Surroundings } from '../backend';
import { listAssets } from '../bridge/ends';
import { endpoints } from '../route';

/** The tradable tokens of a chain: GET /networks/<decimal chain id>/tokens. */
export function createSwaps(world: Surroundings) {
  const answer = (list: (chainId: number) => unknown) =>
    endpoints({ 'GET /networks/:chainId/tokens': async ({ values: [id] }) => ({ body: await list(Number(id)) }) });
  return {
    scenarios: {
      normal: answer((chainId) => listAssets(world, chainId)),
      empty: answer(() => []),
      wrong: () => ({ body: { tokens: 7 } }),
    },
  } satisfies Backend;
}
