import { ZERO_ADDRESS } from '@nembra/primitives';
import { type Address, encodeFunctionData } from 'viem';
import { swapContracts } from '../../chain/swapPlaces';
import type { Surroundings } from '../backend';
import { routerAbi } from './abis';

const PARTS = 1_000_000n;

type Move = { chainId: number; token: Address; percent: number };

/** Moves a token's price by adding to one side of its pools in both markets, and waits until that is mined. */
export async function movePrice(world: Surroundings, { chainId, token, percent }: Move): Promise<void> {
  const chain = world.chain(chainId);
  const router = { address: swapContracts.router, abi: routerAbi } as const;
  const factor = 1 + percent / 100;
  // More coins make the token dearer, more tokens make it cheaper.
  const [grown, other] = factor > 1 ? [ZERO_ADDRESS, token] : [token, ZERO_ADDRESS];
  const growth = BigInt(Math.round((Math.max(factor, 1 / factor) - 1) * Number(PARTS)));
  const pools = await Promise.all(
    [0n, 1n].map(async (market) => {
      const held = await chain.readContract({ ...router, functionName: 'reserves', args: [market, grown, other] });
      return { market, tokens: [grown, other], amounts: [(held * growth) / PARTS, 0n] } as const;
    }),
  );
  const hash = await world.sendAs('market maker', {
    chainId,
    to: router.address,
    value: grown === ZERO_ADDRESS ? pools.reduce((sum, { amounts }) => sum + amounts[0], 0n) : 0n,
    data: encodeFunctionData({ ...router, functionName: 'stock', args: [pools] }),
  });
  await chain.mine({ blocks: 1 });
  await chain.waitForTransactionReceipt({ hash });
}
