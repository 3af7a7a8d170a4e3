import { FeeBumpTransaction, Keypair, Networks, type Transaction, TransactionBuilder } from '@stellar/stellar-base';
import { BASE_FEE, StellarBooks } from './StellarBooks';

export const LEDGER_MS = 5000;
const FIRST_LEDGER = 60_000_000;

/** The codes of the network's own results that a sender can meet. */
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
  /** Why its operations were not done, if they were not. */
  failure?: string[];
};
type Waiting = Pick<ClosedTransaction, 'hash' | 'transaction' | 'envelope'>;
export type Taken = { hash: string; status: 'PENDING' | 'DUPLICATE' | 'TRY_AGAIN_LATER' | 'ERROR'; code?: ResultCode };

/** Takes transactions and closes ledgers. */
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

  /** Fails for what is no transaction. */
  take(envelope: string): Taken {
    const transaction = TransactionBuilder.fromXDR(envelope, Networks.PUBLIC);
    if (transaction instanceof FeeBumpTransaction) throw new Error('Fee bumps are not taken here');
    const hash = transaction.hash().toString('hex');
    if (this.#waiting.some((waiting) => waiting.hash === hash)) return { hash, status: 'DUPLICATE' };
    // The network queues one transaction of an account at a time.
    if (this.#waiting.some((waiting) => waiting.transaction.source === transaction.source)) {
      return { hash, status: 'TRY_AGAIN_LATER' };
    }
    const code = this.#findFault(transaction);
    if (code) return { hash, status: 'ERROR', code };
    this.#waiting.push({ hash, transaction, envelope });
    return { hash, status: 'PENDING' };
  }

  /** A ledger closes every five seconds, and at once when something waits for it. */
  advance(): void {
    if (this.#waiting.length === 0 && this.now() - this.#ledger.closedAt < LEDGER_MS) return;
    const ledger = { sequence: this.#ledger.sequence + 1, closedAt: this.now() };
    for (const waiting of this.#waiting.splice(0)) {
      // What no longer fits never gets into a ledger.
      if (this.#findFault(waiting.transaction)) continue;
      const failure = this.books.execute(waiting.transaction, ledger.sequence);
      this.closed.push({ ...waiting, ledger: ledger.sequence, closedAt: ledger.closedAt, failure });
    }
    this.#ledger = ledger;
  }

  #findFault(transaction: Transaction): ResultCode | undefined {
    const { source, sequence, fee, operations, timeBounds, signatures } = transaction;
    const seconds = Math.floor(this.now() / 1000);
    if (operations.length === 0) return 'tx_malformed';
    if (timeBounds && Number(timeBounds.minTime) > seconds) return 'tx_too_early';
    if (Number(timeBounds?.maxTime ?? 0) > 0 && Number(timeBounds!.maxTime) < seconds) return 'tx_too_late';
    const fullFee = BASE_FEE * BigInt(operations.length);
    if (BigInt(fee) < fullFee) return 'tx_insufficient_fee';
    const account = this.books.accounts.get(source);
    if (!account) return 'tx_no_source_account';
    if (BigInt(sequence) !== account.sequence + 1n) return 'tx_bad_seq';
    const signers = new Set([source, ...operations.flatMap((operation) => operation.source ?? [])]);
    const isSigned = [...signers].every((signer) =>
      signatures.some((signature) => Keypair.fromPublicKey(signer).verify(transaction.hash(), signature.signature())),
    );
    // One signature too many is refused as well.
    if (!isSigned || signatures.length !== signers.size) return 'tx_bad_auth';
    if (account.balance - BigInt(fee) < this.books.reserveOf(account)) return 'tx_insufficient_balance';
    return undefined;
  }
}
