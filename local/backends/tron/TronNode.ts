/*
 * Keeps a small Tron chain in memory. A signed transaction enters through `take`, which checks it
 * and puts it in a queue; `advance` later empties that queue into a new block and stores what it
 * executes in `mined`, along with its outcome. The balances live in `books`: `take` tries a
 * transaction on a copy, while `advance` changes the real ones. Time comes from the clock passed
 * to the constructor. `forge` adds to `mined` alone, so its entries show up in the history without
 * moving any balance.
 */
import { createHash } from 'node:crypto';
import { readTransaction, type TronTransaction } from './readTransaction';
import { type Outcome, TronBooks, TronRefusal } from './TronBooks';

export const BLOCK_MS = 3000;
const LONGEST_LIFE_MS = 86_400_000;
const FIRST_BLOCK = 78_000_000;

export type TronBlock = { number: number; id: string; timestamp: number };
export type MinedTransaction = TronTransaction & { block: TronBlock; outcome: Outcome };

/** A forged history entry, without a real transaction. */
type Forgery = {
  value: TronTransaction['value'];
  rawDataHex?: string;
  transfer?: Outcome['transfer'];
  /** Milliseconds after the newest block. */
  after?: number;
};

/** A Tron node: accepts transactions and mines blocks. */
export class TronNode {
  readonly books = new TronBooks();
  readonly mined: MinedTransaction[] = [];
  readonly #pending: TronTransaction[] = [];
  /**
   * Keyed by the last four hex digits of the block number, so a key comes round again after 65,536
   * blocks.
   */
  readonly #blocks = new Map<string, TronBlock>();
  #head: TronBlock;

  constructor(readonly now: () => number) {
    this.#head = this.#addBlock(FIRST_BLOCK);
  }

  get head(): TronBlock {
    return this.#head;
  }

  /** Accepts a transaction or throws a `TronRefusal`. */
  take(hex: string): TronTransaction {
    const transaction = readOrRefuse(hex);
    const { id, rawData, value, signers } = transaction;
    const owner = String(value.owner_address).toLowerCase();
    if (signers.length !== 1 || signers[0] !== owner) {
      throw new TronRefusal('SIGERROR', 'Validate signature error: the signer is not the owner');
    }
    const block = this.#blocks.get(rawData.ref_block_bytes.toLowerCase());
    // Digits 16 to 32 of an id are the first eight bytes after the block number. An unknown
    // reference yields undefined here and is refused as well.
    if (block?.id.slice(16, 32) !== rawData.ref_block_hash.toLowerCase()) {
      throw new TronRefusal('TAPOS_ERROR', 'Tapos check error.');
    }
    // Measured from the newest block, not from the clock. Exactly 24 hours is still accepted; an
    // expiration equal to the block's own time is not.
    const life = rawData.expiration - this.#head.timestamp;
    if (life <= 0 || life > LONGEST_LIFE_MS) {
      throw new TronRefusal('TRANSACTION_EXPIRATION_ERROR', 'Transaction expired');
    }
    if ([...this.#pending, ...this.mined].some((known) => known.id === id)) {
      throw new TronRefusal('DUP_TRANSACTION_ERROR', 'Dup transaction.');
    }
    // The waiting transactions run first on the copy, so that two of them can't spend the same
    // coins. A refusal leaves through `execute` before the push, and the queue stays as it was.
    const books = this.books.copy();
    for (const earlier of this.#pending) books.execute(earlier, this.now());
    books.execute(transaction, this.now());
    this.#pending.push(transaction);
    return transaction;
  }

  /** Mines a block. It happens every three seconds, and at once for a waiting transaction. */
  advance(): void {
    if (this.#pending.length === 0 && this.now() - this.#head.timestamp < BLOCK_MS) return;
    const block = this.#addBlock(this.#head.number + 1);
    // `splice(0)` empties the queue at once, so a transaction gets one attempt at being mined and
    // isn't queued again.
    for (const transaction of this.#pending.splice(0)) {
      // The block may be later than the one `take` measured against, so the expiration is checked
      // again.
      if (transaction.rawData.expiration <= block.timestamp) continue;
      try {
        this.mined.push({ ...transaction, block, outcome: this.books.execute(transaction, block.timestamp) });
      } catch (error) {
        // Drop transactions that have become invalid.
        if (!(error instanceof TronRefusal)) throw error;
      }
    }
    this.#head = block;
  }

  /** Adds blocks that leave the waiting transactions out. */
  addEmptyBlocks(count: number): void {
    // The numbers go up by one, but the timestamps come from the clock and aren't three seconds
    // apart.
    for (let added = 0; added < count; added += 1) this.#head = this.#addBlock(this.#head.number + 1);
  }

  /** Adds a transfer to the history that no account has signed. */
  forge({ transfer, value, rawDataHex = '', after = 0 }: Forgery): void {
    // The history grows with each entry, so its length gives each forged one a different id.
    const id = createHash('sha256').update(`${this.mined.length}`).digest('hex');
    const outcome = { result: 'SUCCESS', netUsage: 0, netFee: 0n, energyUsage: 0, energyFee: 0n, fee: 0n } as const;
    const transaction = {
      id,
      value,
      rawDataHex,
      type: 'TriggerSmartContract',
      signatures: [],
      signers: [],
      bytes: 0,
    };
    const rawData = { contract: [], ref_block_bytes: '', ref_block_hash: '', expiration: 0, timestamp: this.now() };
    // A shifted copy of the newest block: it keeps that number and id, and neither `#head` nor
    // `#blocks` learns of it.
    const block = { ...this.#head, timestamp: this.#head.timestamp + after };
    this.mined.push({ ...transaction, rawData, block, outcome: { ...outcome, transfer } });
  }

  #addBlock(number: number): TronBlock {
    const timestamp = this.now();
    // Block 78,000,000 gives 0000000004a62f80: these 16 digits start the id, 48 digits of the hash
    // complete it, and the key is 2f80.
    const place = number.toString(16).padStart(16, '0');
    const block = {
      number,
      timestamp,
      id: place + createHash('sha256').update(`${place}${timestamp}`).digest('hex').slice(16),
    };
    // Transactions reference a block by the last digits of its number, which repeat: keep the newest.
    this.#blocks.set(place.slice(-4), block);
    return block;
  }
}

function readOrRefuse(hex: string): TronTransaction {
  try {
    return readTransaction(hex);
  } catch (error) {
    // Callers tell refusals from real failures by this class, so unreadable input has to become
    // one too.
    throw new TronRefusal('OTHER_ERROR', error instanceof Error ? error.message : 'Unreadable');
  }
}
