import { ed25519 } from '@noble/curves/ed25519';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import {
  type Address,
  address,
  getAddressDecoder,
  getBase58Decoder,
  getCompiledTransactionMessageDecoder,
  getTransactionDecoder,
  getU64Decoder,
  type SignatureBytes,
  type Transaction,
} from '@solana/kit';
import { FailedTransactionMetadata, LiteSVM } from 'litesvm';

export const TOKEN_PROGRAMS = [
  'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA',
  'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb',
].map((text) => address(text));
const BASE_FEE = 5000;
/** A transaction expires after this number of blocks. */
const LIFE = 150;
const TOKEN_ACCOUNT_SIZE = 165;

type Holding = { accountIndex: number; mint: string; owner: string; amount: bigint };
export type Entry = {
  signature: string;
  slot: number;
  blockTime: number;
  err: string | null;
  fee: number;
  /** The transaction's memo. */
  memo: string | null;
  keys: Address[];
  /** The number of signers. Their keys come first. */
  signers: number;
  preBalances: number[];
  postBalances: number[];
  preTokens: Holding[];
  postTokens: Holding[];
};

/** Thrown when the node refuses a transaction. */
export class SolanaRefusal extends Error {
  override readonly name = 'SolanaRefusal';
}

const encodeBase58 = (bytes: Uint8Array) => getBase58Decoder().decode(bytes);

/** A Solana node: the real network's runtime, with blocks, expiring blockhashes and a history. */
export class SolanaNode {
  readonly svm = new LiteSVM().withBlockhashCheck(false);
  readonly #now: () => number;
  /** For each blockhash, the block in which it was the newest. */
  readonly #blockhashes = new Map<string, number>();
  readonly #entries = new Map<string, Entry>();
  #waiting: Transaction[] = [];
  height = 1000;
  /** Called for every mined transaction. */
  readonly listeners: ((entry: Entry) => void)[] = [];

  constructor(now: () => number) {
    this.#now = now;
    this.#setTime();
  }

  get lifetime() {
    const blockhash = encodeBase58(sha256(utf8ToBytes(`block ${this.height}`)));
    this.#blockhashes.set(blockhash, this.height);
    return { blockhash, lastValidBlockHeight: this.height + LIFE };
  }

  /**
   * Mines new blocks, the last one with all waiting transactions that have not expired by then, unless the blocks are
   * empty.
   */
  advance(blocks = 1, { areEmpty = false } = {}): void {
    this.height += blocks;
    this.#setTime();
    if (areEmpty) return;
    const waiting = this.#waiting;
    this.#waiting = [];
    for (const transaction of waiting) if (this.#isAlive(transaction)) this.#execute(transaction);
  }

  /** Checks a transaction like a real node, and queues it for the next block. */
  submit(transaction: Transaction): string {
    const signature = signatureOf(transaction);
    if (this.#entries.has(signature)) throw new SolanaRefusal('AlreadyProcessed');
    if (!this.#isAlive(transaction)) throw new SolanaRefusal('BlockhashNotFound');
    const result = this.svm.simulateTransaction(transaction);
    if (result instanceof FailedTransactionMetadata) throw new SolanaRefusal(`${result}`);
    if (!this.#waiting.some((one) => signatureOf(one) === signature)) this.#waiting.push(transaction);
    return signature;
  }

  /** Runs a transaction without checking signatures and without changing anything. */
  simulate(transaction: Transaction) {
    this.svm.withSigverify(false);
    try {
      return this.svm.simulateTransaction(transaction);
    } finally {
      this.svm.withSigverify(true);
    }
  }

  find = (signature: string) => this.#entries.get(signature);

  /** The transactions of an account, the newest first. */
  listOf(place: string, before?: string): Entry[] {
    const all = [...this.#entries.values()].reverse();
    const start = before ? all.findIndex(({ signature }) => signature === before) + 1 : 0;
    return all.slice(start).filter(({ keys }) => keys.includes(place as Address));
  }

  knowsBlockhash = (blockhash: string) => this.height - (this.#blockhashes.get(blockhash) ?? -Infinity) <= LIFE;

  #setTime(): void {
    const clock = this.svm.getClock();
    clock.unixTimestamp = BigInt(Math.floor(this.#now() / 1000));
    clock.slot = BigInt(this.height);
    this.svm.setClock(clock);
  }

  #isAlive(transaction: Transaction): boolean {
    return this.knowsBlockhash(readMessage(transaction).lifetimeToken as string);
  }

  #execute(transaction: Transaction): void {
    const { staticAccounts, header } = readMessage(transaction);
    const keys = [...staticAccounts];
    const read = () => keys.map((key) => this.svm.getAccount(key));
    const before = read();
    const result = this.svm.sendTransaction(transaction);
    const after = read();
    const balances = (accounts: typeof before) =>
      accounts.map((account) => (account.exists ? Number(account.lamports) : 0));
    const signature = signatureOf(transaction);
    const entry: Entry = {
      signature,
      slot: this.height,
      blockTime: Math.floor(this.#now() / 1000),
      err: result instanceof FailedTransactionMetadata ? `${result}` : null,
      fee: feeOf(transaction),
      memo: readMemo(transaction),
      keys,
      signers: header.numSignerAccounts,
      preBalances: balances(before),
      postBalances: balances(after),
      preTokens: readHoldings(before),
      postTokens: readHoldings(after),
    };
    this.#entries.set(signature, entry);
    for (const listener of this.listeners) listener(entry);
  }
}

export const MEMO_PROGRAM = address('MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr');

const COMPUTE_BUDGET = address('ComputeBudget111111111111111111111111111111');

function readMemo(transaction: Transaction): string | null {
  const [memo] = instructionsOf(transaction, MEMO_PROGRAM);
  return memo ? Buffer.from(memo).toString() : null;
}

type CompiledInstruction = { programAddressIndex: number; data?: Uint8Array };

/** The data of a transaction's instructions for one program. */
function instructionsOf(transaction: Pick<Transaction, 'messageBytes'>, program: Address): Uint8Array[] {
  const message = readMessage(transaction) as { staticAccounts: Address[]; instructions?: CompiledInstruction[] };
  return (message.instructions ?? []).flatMap(({ programAddressIndex, data }) =>
    data && message.staticAccounts[programAddressIndex] === program ? [Uint8Array.from(data)] : [],
  );
}

export const readMessage = ({ messageBytes }: Pick<Transaction, 'messageBytes'>) =>
  getCompiledTransactionMessageDecoder().decode(messageBytes);
export const readTransaction = (base64: string) => getTransactionDecoder().decode(Buffer.from(base64, 'base64'));
export function feeOf(transaction: Pick<Transaction, 'messageBytes'>): number {
  const data = instructionsOf(transaction, COMPUTE_BUDGET);
  const steps = data.find(([kind]) => kind === 2);
  const price = data.find(([kind]) => kind === 3);
  const read = (bytes: Uint8Array) => Number(Buffer.from(bytes).readUInt32LE(1));
  const priority = steps && price ? Math.ceil((read(steps) * read(price)) / 1_000_000) : 0;
  return BASE_FEE * readMessage(transaction).header.numSignerAccounts + priority;
}

export function signWith(transaction: Transaction, secret: Uint8Array): Transaction {
  const signature = ed25519.sign(Uint8Array.from(transaction.messageBytes), secret) as SignatureBytes;
  const own = address(encodeBase58(ed25519.getPublicKey(secret)));
  return { ...transaction, signatures: { ...transaction.signatures, [own]: signature } };
}

function signatureOf({ signatures }: Transaction): string {
  const [first] = Object.values(signatures) as (Uint8Array | null)[];
  if (!first) throw new SolanaRefusal('SignatureFailure');
  return encodeBase58(first);
}

type SomeAccount = ReturnType<LiteSVM['getAccount']>;

export function readHolding(account: SomeAccount): Omit<Holding, 'accountIndex'> | undefined {
  if (!account.exists || !TOKEN_PROGRAMS.includes(account.programAddress)) return undefined;
  if (account.data.length < TOKEN_ACCOUNT_SIZE) return undefined;
  const read = (offset: number) => getAddressDecoder().decode(account.data, offset);
  return { mint: read(0), owner: read(32), amount: getU64Decoder().decode(account.data, 64) };
}

function readHoldings(accounts: SomeAccount[]): Holding[] {
  return accounts.flatMap((account, accountIndex) => {
    const holding = readHolding(account);
    return holding ? { accountIndex, ...holding } : [];
  });
}
