import { connectToChain, controlWorld, startLocalWorld } from 'local-world';
import { vi } from 'vitest';

type Chain = ReturnType<typeof connectToChain>;

/**
 * A local world of a test's own, with the chains that it needs. The app's modules speak to it when they are loaded
 * afterwards, since their build settings are read only once.
 */
export async function startAppWorld<Ids extends readonly number[]>(...chainIds: Ids) {
  const world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  const connect = (chainId: number) => connectToChain({ worldUrl: world.url, chainId });
  const chains = chainIds.map(connect) as { [At in keyof Ids]: Chain };
  const control = controlWorld(world.url);
  // On a busy machine they take longer to start than the wallet waits for them.
  await Promise.all([
    ...chains.map((chain) => vi.waitFor(() => chain.getBlockNumber(), 60_000)),
    control.setScenario('accounts', 'normal'),
  ]);
  return { world, control, chains };
}
