import { connectToChain, controlWorld, startLocalWorld } from 'local-world';
import { vi } from 'vitest';

type Chain = ReturnType<typeof connectToChain>;

/**
 * Starts separate local back ends for a test, with the given chains. Load the app's modules afterwards, since they read
 * their build settings only once.
 */
export async function startAppWorld<Ids extends readonly number[]>(...chainIds: Ids) {
  const world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  const connect = (chainId: number) => connectToChain({ worldUrl: world.url, chainId });
  const chains = chainIds.map(connect) as { [At in keyof Ids]: Chain };
  const control = controlWorld(world.url);
  // Wait for the chains: on a busy machine, their start takes longer than the wallet's timeout.
  await Promise.all([
    ...chains.map((chain) => vi.waitFor(() => chain.getBlockNumber(), 60_000)),
    control.setScenario('accounts', 'normal'),
  ]);
  return { world, control, chains };
}
