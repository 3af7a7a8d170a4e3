import type { Hex } from 'viem';
import type { Clock, Task } from './Clock';
import { BlockFollower, type BlockListener } from './chain/BlockFollower';
import type { Chains } from './chain/Chains';
import { connectToChain, type LocalChain } from './chain/connectToChain';
import { Senders, type Sending } from './chain/Senders';

/** What a stand-in has of the world that it stands in. */
export type Surroundings = {
  worldUrl: string;
  /** Where the wallet opens in a browser, under `npm start`. */
  appUrl?: string;
  /** Under `npm start` prices drift and orders move on by themselves; in tests they stand still. */
  isLively: boolean;
  /** The origin of a stand-in's pages: for "dapp", or for "hostile.dapp". */
  originOf(host: string): string;

  /** This world's one result of `create`: another stand-in, or books that several share. */
  use<Made>(create: (world: Surroundings) => Made): Made;
  /** The scenario that a stand-in plays now, for what it does outside its answers. */
  scenarioOf(name: string): string;

  /** Takes the place of `Date.now`. */
  now(): number;
  /** By the world's clock, and ended with the world. Both give the way to call it off. */
  after(ms: number, task: Task): () => void;
  every(ms: number, task: Task): () => void;
  onStop(task: Task): void;

  /** A client of a chain, whatever that chain's scenario. Its first request starts the chain. */
  chain(chainId: number): LocalChain;
  hasChainStarted(chainId: number): boolean;
  /** Signs and sends with `accountOf(name)`, which has coins on every chain. The transaction is pending then. */
  sendAs(name: string, sending: Sending & { chainId: number }): Promise<Hex>;
  /** Every block of every chain that runs, once and in order, also those mined before the stand-in was loaded. */
  followBlocks(listener: BlockListener): void;
};

type Parts = Pick<Surroundings, 'worldUrl' | 'appUrl' | 'isLively' | 'scenarioOf' | 'onStop'> & {
  clock: Clock;
  chains: Chains;
};

export function createSurroundings({ clock, chains, ...given }: Parts): Surroundings {
  const { worldUrl } = given;
  const made = new Map<unknown, unknown>();
  const clients = new Map<number, LocalChain>();
  const chain = (chainId: number) => remember(clients, chainId, () => connectToChain({ worldUrl, chainId }));
  const senders = new Senders();
  const follower = new BlockFollower({ listOpen: () => chains.listOpen(), chain });
  given.onStop(() => follower.stop());

  const world: Surroundings = {
    ...given,
    originOf: (host) => `http://${host}.localhost:${new URL(worldUrl).port}`,
    use: (create) => remember(made, create, () => create(world)) as ReturnType<typeof create>,
    now: () => clock.now(),
    after: (inMs, task) => clock.set({ inMs, task }),
    every: (everyMs, task) => clock.set({ inMs: everyMs, everyMs, task }),
    chain,
    hasChainStarted: (chainId) => chains.hasStarted(chainId),
    sendAs: (name, { chainId, ...sending }) => senders.send(name, chain(chainId), sending),
    followBlocks: (listener) => follower.follow(listener),
  };
  return world;
}

function remember<Key, Value>(known: Map<Key, Value>, key: Key, make: () => Value): Value {
  if (!known.has(key)) known.set(key, make());
  return known.get(key) as Value;
}
