import { ZERO_ADDRESS } from '@nembra/primitives';
import type { Address } from 'viem';
import { swapContracts } from '../../chain/swapPlaces';
import type { Surroundings } from '../backend';
import { routerAbi } from './abis';

type Sale = { chainId: number; market: bigint; sellToken: Address; buyToken: Address; amount: bigint };

/** The best route over a market's pools: direct, or through the chain's coin. `bought` can be zero. */
export async function findRoute(world: Surroundings, { chainId, market, sellToken, buyToken, amount }: Sale) {
  const isOverCoin = sellToken !== ZERO_ADDRESS && buyToken !== ZERO_ADDRESS;
  const paths = [[sellToken, buyToken], ...(isOverCoin ? [[sellToken, ZERO_ADDRESS, buyToken]] : [])];
  const contract = { address: swapContracts.router, abi: routerAbi, functionName: 'preview' } as const;
  const routes = await Promise.all(
    paths.map(async (path) => ({
      path,
      bought: await world.chain(chainId).readContract({ ...contract, args: [market, path, amount] }),
    })),
  );
  return routes.reduce((best, route) => (route.bought > best.bought ? route : best));
}
