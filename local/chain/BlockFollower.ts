import type { Block, Hex, TransactionReceipt } from 'viem';
import type { LocalChain } from './connectToChain';

export type MinedBlock = { chainId: number; block: Block<bigint, true, 'latest'>; receipts: TransactionReceipt[] };
export type BlockListener = (mined: MinedBlock) => unknown;

const LOOK_MS = 200;

/** Reports new blocks of all running chains to the stand-ins, with one request to each node for all of them. */
export class BlockFollower {
  readonly #sources: BlockSources;
  /** All blocks of each chain since its start, by chain id. */
  readonly #blocks = new Map<number, MinedBlock[]>();
  readonly #followers: Follower[] = [];
  #timer: NodeJS.Timeout | undefined;
  #isStopped = false;

  constructor(sources: BlockSources) {
    this.#sources = sources;
  }

  follow(listener: BlockListener): void {
    this.#followers.push({ listener, told: new Map(), turn: Promise.resolve() });
    this.#timer ??= setTimeout(() => this.#look());
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  async #look(): Promise<void> {
    // A node that doesn't answer is asked again at the next tick.
    await Promise.allSettled(this.#sources.listOpen().map((open) => this.#read(open)));
    if (this.#isStopped) return;
    for (const follower of this.#followers) this.#tell(follower);
    this.#timer = setTimeout(() => this.#look(), LOOK_MS);
  }

  async #read({ chainId, firstBlock }: { chainId: number; firstBlock: bigint }): Promise<void> {
    const chain = this.#sources.chain(chainId);
    const blocks = this.#blocks.get(chainId) ?? [];
    this.#blocks.set(chainId, blocks);
    const newest = await chain.getBlock();
    const isOnChain = async ({ number, hash }: { number: bigint; hash: Hex }) =>
      hash === newest.hash || (number < newest.number && hash === (await chain.getBlock({ blockNumber: number })).hash);
    // Drop blocks that a test has undone with a snapshot.
    while (blocks.length > 0 && !(await isOnChain(blocks.at(-1)!.block))) {
      blocks.pop();
      for (const { told } of this.#followers) told.set(chainId, Math.min(told.get(chainId) ?? 0, blocks.length));
    }
    for (let blockNumber = firstBlock + BigInt(blocks.length); blockNumber <= newest.number; blockNumber++) {
      const block = await chain.getBlock({ blockNumber, includeTransactions: true });
      const receipts = await Promise.all(block.transactions.map(({ hash }) => chain.getTransactionReceipt({ hash })));
      blocks.push({ chainId, block, receipts });
    }
  }

  #tell(follower: Follower): void {
    for (const [chainId, blocks] of this.#blocks) {
      for (const mined of blocks.slice(follower.told.get(chainId))) {
        follower.turn = follower.turn
          .then(() => this.#isStopped || follower.listener(mined))
          .catch((error) => this.#isStopped || console.error(error));
      }
      follower.told.set(chainId, blocks.length);
    }
  }
}

/** `told` is the number of blocks already reported, by chain id. */
type Follower = { listener: BlockListener; told: Map<number, number>; turn: Promise<unknown> };
type BlockSources = { listOpen(): { chainId: number; firstBlock: bigint }[]; chain(chainId: number): LocalChain };
