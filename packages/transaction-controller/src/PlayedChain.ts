/*
 * Plays an Ethereum node in memory, for code that talks to it through `request`. A raw transaction
 * is decoded into the pool, `mine` moves what is payable into a new block, and `reorganise` takes
 * blocks back and mines others. Reads see the blocks shortened by `lag`, while sending and mining
 * work on the full chain. Blocks and pool change only through these calls, so a test decides when
 * time passes.
 */
import { type Hex, toHex } from '@nembra/primitives';
import { keccak256, parseTransaction, recoverTransactionAddress } from 'viem';

/**
 * Addresses are kept in lower case, because senders are compared as plain strings.
 */
export type PlayedTransaction = {
  hash: Hex;
  from: Hex;
  to: Hex;
  nonce: number;
  maxFeePerGas: bigint;
  maxPriorityFeePerGas: bigint;
};
type PlayedBlock = { hash: Hex; transactions: PlayedTransaction[] };
/**
 * 'refused' and 'lost before' leave the pool as it was. 'lost after' and 'other hash' accept the
 * transaction, but the sender gets an error or a hash that does not match.
 */
type Answer = 'given' | 'refused' | 'lost before' | 'lost after' | 'other hash';

/** A simulated chain whose node can refuse, lag and forget, and whose newest blocks can be undone. */
export class PlayedChain {
  /**
   * A block's index is its number. The first block is never undone or hidden.
   */
  readonly blocks: PlayedBlock[] = [{ hash: keccak256('0x00'), transactions: [] }];
  /**
   * Holds at most one transaction for each sender and nonce, which `#pool` ensures.
   */
  readonly pool = new Map<Hex, PlayedTransaction>();
  /** All transactions ever sent: another miner may still have what this node has replaced or forgotten. */
  readonly seen = new Map<Hex, PlayedTransaction>();
  baseFee = 1_000_000_000n;
  /** The number of newest blocks that the node does not know yet. */
  lag = 0;
  /** The number of newest blocks whose receipts the node does not find yet. */
  receiptLag = 0;
  /** The delay of each answer. */
  delayMs = 0;
  /** How the node answers the next transactions that are sent to it. */
  readonly answers: Answer[] = [];
  /**
   * Goes into the block hashes, so that a block mined after a reorganisation differs from the one
   * it replaces.
   */
  #forks = 0;

  async request({ method, params = [] }: { method: string; params?: unknown }): Promise<unknown> {
    const [first, second] = params as [Hex, string];
    if (this.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, this.delayMs));
    // Computed after the delay, so the answer shows the chain as it is when the answer leaves.
    // With 5 blocks and a lag of 2, blocks 0 to 2 are known.
    const known = this.blocks.slice(0, Math.max(1, this.blocks.length - this.lag));
    switch (method) {
      case 'eth_blockNumber':
        return toHex(known.length - 1);
      case 'eth_getTransactionCount':
        return toHex(this.#count(first, known, second === 'pending'));
      case 'eth_getTransactionReceipt':
        // This lag adds to the other: of 10 blocks, a lag of 1 and a receipt lag of 2 leave
        // receipts for blocks 0 to 6.
        return this.#findReceipt(first, known.slice(0, Math.max(1, known.length - this.receiptLag)));
      case 'eth_getTransactionByHash':
        // A transaction in a block that still lags is in neither place, so it seems unknown for a
        // while.
        return this.pool.has(first) || this.#findReceipt(first, known) ? { hash: first } : null;
      case 'eth_getBlockByNumber': {
        // Any tag, whatever its name, means the newest known block.
        const number = first.startsWith('0x') ? Number(first) : known.length - 1;
        const block = known[number];
        return block ? { hash: block.hash, number: toHex(number), gasLimit: '0x1c9c380' } : null;
      }
      case 'eth_getBlockByHash':
        return null;
      case 'eth_getCode':
        return '0x';
      case 'eth_estimateGas':
        return '0x5208';
      case 'eth_sendRawTransaction':
        return this.#send(first);
      default:
        return null;
    }
  }

  mine(): void {
    const transactions: PlayedTransaction[] = [];
    const counts = new Map<Hex, number>();
    // Passes repeat until one adds nothing, since the pool need not be in nonce order. With nonces
    // 1 and 0 waiting, the first pass takes 0 and the second takes 1. A transaction below the base
    // fee also holds back the sender's later nonces.
    for (let isGrowing = true; isGrowing; ) {
      isGrowing = false;
      for (const transaction of this.pool.values()) {
        const next = counts.get(transaction.from) ?? this.#count(transaction.from, this.blocks, false);
        if (transaction.nonce !== next || transaction.maxFeePerGas < this.baseFee) continue;
        transactions.push(transaction);
        counts.set(transaction.from, next + 1);
        isGrowing = true;
      }
    }
    this.#append(transactions);
  }

  /** Replaces the newest blocks. With `keepsOldForms`, the new blocks hold the older forms of replaced transactions. */
  reorganise(depth: number, { keepsOldForms }: { keepsOldForms: boolean }): void {
    const undone = this.blocks.splice(Math.max(1, this.blocks.length - depth));
    // Undone transactions wait again, so that the new blocks can include them.
    for (const { transactions } of undone) for (const transaction of transactions) this.#pool(transaction);
    if (keepsOldForms) {
      // Runs from newest to oldest, and each form displaces the one with the same sender and
      // nonce, so the oldest form ends up in the pool.
      for (const transaction of [...this.seen.values()].reverse()) {
        if (transaction.nonce >= this.#count(transaction.from, this.blocks, false)) this.#pool(transaction);
      }
    }
    // Must come before mining, which uses the number in the new hashes.
    this.#forks += 1;
    // One new block for each undone one keeps the height. The first takes whatever is payable, so
    // the others are usually empty.
    for (const _block of undone) this.mine();
  }

  /**
   * Blocks and `seen` stay, so a forgotten transaction can still return through `reorganise`.
   */
  forget(): void {
    this.pool.clear();
  }

  /** The payments to an address that are in blocks. */
  paid(to: Hex): PlayedTransaction[] {
    return this.blocks.flatMap(({ transactions }) => transactions).filter((transaction) => transaction.to === to);
  }

  async #send(rawTx: Hex): Promise<Hex> {
    // Each sending uses up one planned answer. Once none is left, sending works normally.
    const answer = this.answers.shift() ?? 'given';
    if (answer === 'lost before') throw Object.assign(new Error('The line is down'), { code: -32603 });
    if (answer === 'refused') throw Object.assign(new Error('insufficient funds for gas'), { code: -32000 });
    const hash = keccak256(rawTx);
    const { to, nonce = 0, maxFeePerGas = 0n, maxPriorityFeePerGas = 0n } = parseTransaction(rawTx);
    const from = (await recoverTransactionAddress({ serializedTransaction: rawTx as never })).toLowerCase() as Hex;
    const refuse = (message: string) => Object.assign(new Error(message), { code: -32000 });
    if (this.pool.has(hash)) throw refuse('already known');
    // Checked against all blocks, even those that lag, so a nonce taken from an outdated count is
    // refused here.
    if (nonce < this.#count(from, this.blocks, false)) throw refuse('nonce too low');
    const other = [...this.pool.values()].find((waiting) => waiting.from === from && waiting.nonce === nonce);
    // A replacement needs at least 10% more in both fees: for an old fee of 100, 110 passes and
    // 109 does not.
    const isDearer = (fee: bigint, old: bigint) => fee * 10n >= old * 11n;
    if (
      other &&
      !(isDearer(maxFeePerGas, other.maxFeePerGas) && isDearer(maxPriorityFeePerGas, other.maxPriorityFeePerGas))
    ) {
      throw refuse('replacement transaction underpriced');
    }
    this.#pool({ hash, from, to: to!.toLowerCase() as Hex, nonce, maxFeePerGas, maxPriorityFeePerGas });
    if (answer === 'lost after') throw Object.assign(new Error('The line is down'), { code: -32603 });
    return answer === 'other hash' ? keccak256(hash) : hash;
  }

  #pool(transaction: PlayedTransaction): void {
    for (const { hash, from, nonce } of this.pool.values()) {
      if (from === transaction.from && nonce === transaction.nonce) this.pool.delete(hash);
    }
    this.pool.set(transaction.hash, transaction);
    this.seen.set(transaction.hash, transaction);
  }

  #append(transactions: PlayedTransaction[]): void {
    // Block 3 hashes 3000 at first and 3001 after one reorganisation. The numbers stay distinct
    // below 1,000 reorganisations.
    const hash = keccak256(toHex(this.blocks.length * 1_000 + this.#forks));
    this.blocks.push({ hash, transactions });
    for (const { from, nonce } of transactions) {
      for (const waiting of this.pool.values()) {
        // Also drops other forms of the mined nonce, which can no longer be included.
        if (waiting.from === from && waiting.nonce <= nonce) this.pool.delete(waiting.hash);
      }
    }
  }

  #count(address: Hex, blocks: PlayedBlock[], withPool: boolean): number {
    const from = address.toLowerCase();
    let count = blocks.flatMap(({ transactions }) => transactions).filter((mined) => mined.from === from).length;
    const isWaiting = (nonce: number) =>
      [...this.pool.values()].some((waiting) => waiting.from === from && waiting.nonce === nonce);
    // Stops at the first gap: with 2 mined and the nonces 2, 3 and 5 waiting, the result is 4.
    while (withPool && isWaiting(count)) count += 1;
    return count;
  }

  /**
   * Expects a slice that starts at block 0, since the index found is reported as the block number.
   */
  #findReceipt(transactionHash: Hex, blocks: PlayedBlock[]) {
    const blockNumber = blocks.findIndex(({ transactions }) =>
      transactions.some(({ hash }) => hash === transactionHash),
    );
    if (blockNumber < 0) return null;
    return { transactionHash, blockNumber: toHex(blockNumber), blockHash: blocks[blockNumber]!.hash, status: '0x1' };
  }
}
