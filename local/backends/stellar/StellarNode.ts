/*
 * Simulates a Stellar network in memory, on a clock passed in from outside. A transaction enters
 * as envelope text through `take`, is checked and waits; `advance` checks it again, lets the books
 * execute it and records it in `closed`. Both checks are the same private method, which reads
 * accounts from the books, so a transaction that was fine on arrival can be dropped when its
 * ledger closes. Nothing here starts a timer: a ledger closes only when a caller runs `advance`.
 */
import { FeeBumpTransaction, Keypair, Networks, type Transaction, TransactionBuilder } from '@stellar/stellar-base';
import { BASE_FEE, StellarBooks } from './StellarBooks';

export const LEDGER_MS = 5000;
const FIRST_LEDGER = 60_000_000;

/** The network's numeric result codes. */
export const RESULT_CODES = {
  tx_too_early: -2,
  tx_too_late: -3,
  tx_bad_seq: -5,
  tx_bad_auth: -6,
  tx_insufficient_balance: -7,
  tx_no_source_account: -8,
  tx_insufficient_fee: -9,
  tx_malformed: -16,
} as const;
type ResultCode = keyof typeof RESULT_CODES;

export type ClosedTransaction = {
  hash: string;
  transaction: Transaction;
  envelope: string;
  ledger: number;
  closedAt: number;
  /** The error codes, if the operations failed. */
  failure?: string[];
};
type Waiting = Pick<ClosedTransaction, 'hash' | 'transaction' | 'envelope'>;
export type Taken = { hash: string; status: 'PENDING' | 'DUPLICATE' | 'TRY_AGAIN_LATER' | 'ERROR'; code?: ResultCode };

/** A Stellar node: accepts transactions and closes ledgers. */
export class StellarNode {
  readonly books = new StellarBooks();
  readonly closed: ClosedTransaction[] = [];
  readonly #waiting: Waiting[] = [];
  #ledger: { sequence: number; closedAt: number };

  constructor(readonly now: () => number) {
    this.#ledger = { sequence: FIRST_LEDGER, closedAt: now() };
  }

  get ledger() {
    return this.#ledger;
  }

  /** Accepts or refuses a transaction. Throws if the text is not one. */
  take(envelope: string): Taken {
    const transaction = TransactionBuilder.fromXDR(envelope, Networks.PUBLIC);
    if (transaction instanceof FeeBumpTransaction) throw new Error('Fee bumps are not taken here');
    const hash = transaction.hash().toString('hex');
    // Only waiting transactions are compared. A repeat that comes after its ledger has closed goes
    // on to the account checks below.
    if (this.#waiting.some((waiting) => waiting.hash === hash)) return { hash, status: 'DUPLICATE' };
    // The network accepts one pending transaction for each account.
    if (this.#waiting.some((waiting) => waiting.transaction.source === transaction.source)) {
      return { hash, status: 'TRY_AGAIN_LATER' };
    }
    const code = this.#findFault(transaction);
    if (code) return { hash, status: 'ERROR', code };
    this.#waiting.push({ hash, transaction, envelope });
    return { hash, status: 'PENDING' };
  }

  /** Closes a ledger. It happens every five seconds, and at once for a waiting transaction. */
  advance(): void {
    if (this.#waiting.length === 0 && this.now() - this.#ledger.closedAt < LEDGER_MS) return;
    const ledger = { sequence: this.#ledger.sequence + 1, closedAt: this.now() };
    // `splice(0)` empties the queue while handing over its contents, so a transaction gets one
    // attempt and is never carried into a later ledger.
    for (const waiting of this.#waiting.splice(0)) {
      // Drop transactions that have become invalid.
      if (this.#findFault(waiting.transaction)) continue;
      const failure = this.books.execute(waiting.transaction, ledger.sequence);
      // Transactions whose operations failed are recorded too, with `failure` set. Only those
      // dropped above leave no trace.
      this.closed.push({ ...waiting, ledger: ledger.sequence, closedAt: ledger.closedAt, failure });
    }
    this.#ledger = ledger;
  }

  /**
   * Returns the first fault in a fixed order, or undefined if there is none. The account has to be
   * found before its sequence and balance can be compared.
   */
  #findFault(transaction: Transaction): ResultCode | undefined {
    const { source, sequence, fee, operations, timeBounds, signatures } = transaction;
    const seconds = Math.floor(this.now() / 1000);
    if (operations.length === 0) return 'tx_malformed';
    if (timeBounds && Number(timeBounds.minTime) > seconds) return 'tx_too_early';
    // A `maxTime` of 0 means no limit. The limit is inclusive: the transaction is too late only
    // once the clock's whole second is past it.
    if (Number(timeBounds?.maxTime ?? 0) > 0 && Number(timeBounds!.maxTime) < seconds) return 'tx_too_late';
    const fullFee = BASE_FEE * BigInt(operations.length);
    if (BigInt(fee) < fullFee) return 'tx_insufficient_fee';
    const account = this.books.accounts.get(source);
    if (!account) return 'tx_no_source_account';
    // The number must be exactly the next one: an account at 7 accepts 8, and refuses both 7 and
    // 9.
    if (BigInt(sequence) !== account.sequence + 1n) return 'tx_bad_seq';
    // The set holds each account once, however many operations name it, so the signature count
    // below can be compared with its size.
    const signers = new Set([source, ...operations.flatMap((operation) => operation.source ?? [])]);
    const isSigned = [...signers].every((signer) =>
      signatures.some((signature) => Keypair.fromPublicKey(signer).verify(transaction.hash(), signature.signature())),
    );
    // The network also refuses superfluous signatures.
    if (!isSigned || signatures.length !== signers.size) return 'tx_bad_auth';
    // The offered fee counts here, not the possibly lower one that is charged, and the reserve
    // must remain untouched.
    if (account.balance - BigInt(fee) < this.books.reserveOf(account)) return 'tx_insufficient_balance';
    return undefined;
  }
}
