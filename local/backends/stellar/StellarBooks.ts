/*
 * Keeps Stellar accounts in memory and applies transactions to them. `execute` takes the fee and
 * sequence number from the real accounts, then runs the operations on a deep copy that replaces
 * the real state only if all of them succeed. `#perform` checks each operation's rules and moves
 * money through `#take` and `#give`, which signal a refusal by throwing `OperationFailure`.
 * Amounts are bigints in units of a ten-millionth.
 */
import type { Asset, Operation, Transaction } from '@stellar/stellar-base';
import { parseUnits } from 'viem/utils';

export const STROOPS = 10_000_000n;
export const BASE_FEE = 100n;
/**
 * Half a coin, or 5,000,000 units. An account without trust lines must keep two of these.
 */
export const BASE_RESERVE = STROOPS / 2n;
const DECIMALS = 7;
/**
 * Has no colon, so it can't collide with a "CODE:issuer" name.
 */
export const NATIVE = 'native';

type Line = { balance: bigint; limit: bigint };
/**
 * `sequence` is the last number used. `lines` is keyed by the names that `nameAsset` makes.
 */
export type StellarAccount = { balance: bigint; sequence: bigint; lines: Map<string, Line> };

/** Thrown when an operation fails, with the network's result code. */
class OperationFailure extends Error {}

/** Balances on Stellar. Tokens are named "CODE:issuer". */
export class StellarBooks {
  constructor(
    readonly accounts = new Map<string, StellarAccount>(),
    /** The coins that each closed account has passed on. */
    readonly mergedCoins = new WeakMap<Operation, bigint>(),
  ) {}

  /** The minimum balance of an account. */
  reserveOf = ({ lines }: StellarAccount): bigint => BASE_RESERVE * BigInt(2 + lines.size);

  /**
   * Charges the fee, uses the sequence number, then executes all operations or none. Returns the error codes on
   * failure.
   */
  execute(transaction: Transaction, ledger: number): string[] | undefined {
    // The caller must make sure that the source account exists.
    const source = this.accounts.get(transaction.source)!;
    // Charged before the copy is made, so the fee and the sequence number stay used when an
    // operation fails. Three operations cost 300 units.
    source.balance -= BASE_FEE * BigInt(transaction.operations.length);
    source.sequence = BigInt(transaction.sequence);
    // The clone includes the nested trust lines. `mergedCoins` is shared instead, because a
    // WeakMap can't be cloned; its keys are the operation objects themselves.
    const draft = new StellarBooks(structuredClone(this.accounts), this.mergedCoins);
    const codes: string[] = [];
    for (const operation of transaction.operations) {
      try {
        draft.#perform(operation, operation.source ?? transaction.source, ledger);
        codes.push('op_success');
      } catch (error) {
        if (!(error instanceof OperationFailure)) throw error;
        // The list ends with the failure, and later operations are not tried: if the second of
        // three fails, it has two entries.
        return [...codes, error.message];
      }
    }
    // The map is refilled rather than replaced, so holders of it see the new state. Clearing it
    // first removes merged accounts. Account objects fetched earlier are outdated afterwards.
    this.accounts.clear();
    for (const [id, account] of draft.accounts) this.accounts.set(id, account);
    return undefined;
  }

  /**
   * May throw after it has already changed something, so it must run on a draft.
   */
  #perform(operation: Operation, from: string, ledger: number): void {
    const source = this.accounts.get(from);
    if (!source) throw new OperationFailure('op_no_source_account');
    switch (operation.type) {
      case 'createAccount': {
        if (this.accounts.has(operation.destination)) throw new OperationFailure('op_already_exists');
        const balance = parseUnits(operation.startingBalance, DECIMALS);
        if (balance < 2n * BASE_RESERVE) throw new OperationFailure('op_low_reserve');
        this.#take(from, source, NATIVE, balance);
        // A new account's sequence starts at the ledger number times 2^32: ledger 5 gives
        // 21474836480.
        this.accounts.set(operation.destination, { balance, sequence: BigInt(ledger) << 32n, lines: new Map() });
        return;
      }
      case 'payment': {
        const destination = this.accounts.get(operation.destination);
        if (!destination) throw new OperationFailure('op_no_destination');
        const asset = nameAsset(operation.asset);
        const amount = parseUnits(operation.amount, DECIMALS);
        this.#take(from, source, asset, amount);
        this.#give(operation.destination, destination, asset, amount);
        return;
      }
      case 'accountMerge': {
        const destination = this.accounts.get(operation.destination);
        if (!destination) throw new OperationFailure('op_no_account');
        // Trust lines must be deleted first. The merge then moves the whole balance, including the
        // reserve.
        if (source.lines.size > 0) throw new OperationFailure('op_has_sub_entries');
        destination.balance += source.balance;
        this.mergedCoins.set(operation, source.balance);
        this.accounts.delete(from);
        return;
      }
      case 'createClaimableBalance':
        // Claimable balances can't be claimed here: the money only leaves the sender.
        this.#take(from, source, nameAsset(operation.asset), parseUnits(operation.amount, DECIMALS));
        return;
      case 'pathPaymentStrictSend': {
        const destination = this.accounts.get(operation.destination);
        if (!destination) throw new OperationFailure('op_no_destination');
        this.#take(from, source, nameAsset(operation.sendAsset), parseUnits(operation.sendAmount, DECIMALS));
        // The exchange pays exactly the guaranteed minimum.
        const least = parseUnits(operation.destMin, DECIMALS);
        this.#give(operation.destination, destination, nameAsset(operation.destAsset), least);
        return;
      }
      case 'changeTrust': {
        const asset = nameAsset(operation.line as Asset);
        const limit = parseUnits(operation.limit, DECIMALS);
        const line = source.lines.get(asset);
        // Refuses a limit below the held balance, and the removal of a line that doesn't exist. A
        // limit of zero therefore deletes empty lines only.
        if ((line?.balance ?? 0n) > limit || (!line && limit === 0n)) throw new OperationFailure('op_invalid_limit');
        if (limit === 0n) {
          source.lines.delete(asset);
          return;
        }
        if (!this.accounts.has(asset.split(':')[1]!)) throw new OperationFailure('op_no_issuer');
        source.lines.set(asset, { balance: line?.balance ?? 0n, limit });
        // Checked after the line is added, so that `reserveOf` counts it: the first line requires
        // 1.5 coins.
        if (source.balance < this.reserveOf(source)) throw new OperationFailure('op_low_reserve');
        return;
      }
      default:
        throw new OperationFailure('op_not_supported');
    }
  }

  /**
   * Coins can be spent down to the reserve: with one line and 2 coins, at most 0.5 can leave.
   * Issuers pay their own asset without a balance, which creates it.
   */
  #take(id: string, account: StellarAccount, asset: string, amount: bigint): void {
    if (asset === NATIVE) {
      if (account.balance - amount < this.reserveOf(account)) throw new OperationFailure('op_underfunded');
      account.balance -= amount;
      return;
    }
    if (isIssuer(id, asset)) return;
    const line = account.lines.get(asset);
    if (!line) throw new OperationFailure('op_src_no_trust');
    if (line.balance < amount) throw new OperationFailure('op_underfunded');
    line.balance -= amount;
  }

  /**
   * An asset that returns to its issuer vanishes, as no balance records it. Other accounts may be
   * filled up to exactly their limit.
   */
  #give(id: string, account: StellarAccount, asset: string, amount: bigint): void {
    if (asset === NATIVE) {
      account.balance += amount;
      return;
    }
    if (isIssuer(id, asset)) return;
    const line = account.lines.get(asset);
    if (!line) throw new OperationFailure('op_no_trust');
    if (line.balance + amount > line.limit) throw new OperationFailure('op_line_full');
    line.balance += amount;
  }
}

export const nameAsset = (asset: Asset): string =>
  asset.isNative() ? NATIVE : `${asset.getCode()}:${asset.getIssuer()}`;

/** Whether the account issues the asset: issuers need no trust line and have no limit. */
const isIssuer = (id: string, asset: string): boolean => asset.endsWith(`:${id}`);
