import type { Hex } from 'viem';
import type { Clock, Task } from './Clock';
import { BlockFollower, type BlockListener } from './chain/BlockFollower';
import type { Chains } from './chain/Chains';
import { connectToChain, type LocalChain } from './chain/connectToChain';
import { Senders, type Sending } from './chain/Senders';

/** The services that a stand-in can use. */
export type Surroundings = {
  worldUrl: string;
  /** The address of the wallet's browser form, under `npm start`. */
  appUrl?: string;
  /** Under `npm start` prices drift and orders move on by themselves; in tests they stand still. */
  isLively: boolean;
  /** The origin of a stand-in's pages: for "dapp", or for "hostile.dapp". */
  originOf(host: string): string;

  /** Returns the single instance that `create` makes: another stand-in, or data that several share. */
  use<Made>(create: (world: Surroundings) => Made): Made;
  /** A stand-in's current scenario, for work that it does between requests. */
  scenarioOf(name: string): string;

  /** The simulated time. Use it instead of `Date.now`. */
  now(): number;
  /** Timers on the simulated clock, which end with the back ends. Both return a function that cancels them. */
  after(ms: number, task: Task): () => void;
  every(ms: number, task: Task): () => void;
  onStop(task: Task): void;

  /** A client of a chain, which works in every scenario. Its first request starts the chain. */
  chain(chainId: number): LocalChain;
  hasChainStarted(chainId: number): boolean;
  /**
   * Signs a transaction with `accountOf(name)`, which has coins on every chain, and sends it without waiting for its
   * block.
   */
  sendAs(name: string, sending: Sending & { chainId: number }): Promise<Hex>;
  /** Calls the listener for every block of all running chains, once and in order, starting with the first block. */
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
