/*
 * Reports a fixed yield of 4 percent for a single vault on Monad and answers notFound for other
 * vaults and networks. Addresses are compared by value, so their letter case does not matter.
 */
import { isAddressEqual } from 'viem';
import { moneyContracts } from '../../chain/moneyPlaces';
import { type Backend, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

/** The API for the yields of savings vaults. */
export function createVeda(world: Surroundings) {
  // A function, so that each answer carries the world's current time.
  const describe = () => ({
    Response: {
      aggregation_period: '7 days',
      apy: 0.04,
      chain_allocation: { monad: 1 },
      fees: 0,
      global_apy_breakdown: { fee: 0, maturity_apy: 0.04, real_apy: 0.04 },
      performance_fees: 0,
      real_apy_breakdown: [{ allocation: 1, apy: 0.04, apy_net: 0.04, chain: 'monad', protocol: 'lending' }],
      timestamp: new Date(world.now()).toISOString(),
    },
  });
  return {
    scenarios: {
      normal: endpoints({
        'GET /performance/:network/:vault': ({ values: [network, vault] }) =>
          network === 'monad' && isAddressEqual(vault as never, moneyContracts.vault) ? { body: describe() } : notFound,
      }),
      empty: () => notFound,
      // Leaves out all fields but the yield.
      wrong: () => ({ body: { Response: { apy: 0.04 } } }),
    },
  } satisfies Backend;
}
