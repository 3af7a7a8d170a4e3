import type { AccountTransaction } from '@nembra/api-platform-client';
import { areAddressesEqual, toEvmCaipChainId } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { redeemMethodId } from '../constants';
import type { LocalTransactionGroup } from '../types';
import { buildTransactionGroup, buildUnmadeGroups, getPossibleHashes, getTransactionGroupKey } from './groups';
import { getLocalTransactionStatus } from './status';

/** Up to this many changed groups are inserted one by one. For more, sorting the whole list is faster. */
const FEW_GROUPS = 20;

/**
 * Groups the wallet's transaction records. When records change, only their groups are rebuilt, and all others stay
 * the same objects.
 */
export class TransactionGroupIndex {
  #records: readonly TransactionMeta[] = [];
  /** Sorted with the top of the list last, so that new groups are appended without moving others. */
  #groups: LocalTransactionGroup[] = [];
  readonly #recordsByKey = new Map<string, Set<TransactionMeta>>();
  /** The groups of each key, the main one first. */
  readonly #groupsByKey = new Map<string, LocalTransactionGroup[]>();
  readonly #keyByIdentifier = new Map<string, string>();
  readonly #hashesOfSteps = new Set<string>();
  readonly #hashesOfRefunds = new Set<string>();
  /** The paying account, by the id of the paid transaction. */
  readonly #payers = new Map<string, string>();

  /** Iterates over all groups: pending ones first, then the newest first. */
  *groups(): Generator<LocalTransactionGroup> {
    for (let place = this.#groups.length - 1; place >= 0; place--) yield this.#groups[place] as LocalTransactionGroup;
  }

  /** Finds a group by the id or hash of any of its records. */
  find(identifier: string): LocalTransactionGroup | undefined {
    const text = identifier.toLowerCase();
    const groups = this.#groupsByKey.get(this.#keyByIdentifier.get(text) ?? '') ?? [];
    const isMeant = ({ transactions }: LocalTransactionGroup) =>
      transactions.some((record) => identifiersOf(record).includes(text));
    return groups.find(isMeant) ?? groups[0];
  }

  /** Whether a transaction is only a step of a payment that has its own row, or pays the fee of one. */
  isStep(hash: string): boolean {
    return this.#hashesOfSteps.has(hash.toLowerCase());
  }

  /** Whether a transaction refunded a failed payment. */
  isRefund(hash: string): boolean {
    return this.#hashesOfRefunds.has(hash.toLowerCase());
  }

  /**
   * Whether a relay's transaction may carry a payment that is still pending here. The wallet learns its hash from the
   * chain, and the accounts service can be faster.
   */
  mayCarryPending({ chainId, blockNumber, methodId, valueTransfers }: AccountTransaction): boolean {
    if (methodId !== redeemMethodId) return false;
    for (const group of this.groups()) {
      if (getLocalTransactionStatus(group) !== 'pending') return false;
      const { chainId: chain, hash, relay, txParams } = group.primaryTransaction;
      const isMeant =
        !hash &&
        toEvmCaipChainId(chain) === chainId &&
        valueTransfers.some(({ from }) => areAddressesEqual(from, txParams.from));
      if (isMeant && relay?.delegation && Number(blockNumber) > Number(relay.delegation.fromBlock)) return true;
    }
    return false;
  }

  /** The account that paid for a transaction. It can differ from the sender. */
  findPayer({ initialTransaction }: LocalTransactionGroup): string | undefined {
    return this.#payers.get(initialTransaction.id);
  }

  update(records: readonly TransactionMeta[]): this {
    if (records === this.#records) return this;
    const { removed, added } = compare(this.#records, records);
    this.#records = records;
    for (const record of added) {
      const { end, hash: refund } = record.nembraPay?.settled ?? {};
      if (end === 'refund' && refund) this.#hashesOfRefunds.add(refund.toLowerCase());
      if (record.paysFor !== undefined) this.#payers.set(record.paysFor, record.txParams.from);
      else if (record.type !== TransactionType.gasPayment) continue;
      for (const hash of getPossibleHashes(record)) this.#hashesOfSteps.add(hash);
    }
    const keys = new Set([
      ...removed.filter(isListed).map((record) => this.#remove(record)),
      ...added.filter(isListed).map((record) => this.#add(record)),
    ]);
    const isFew = keys.size <= FEW_GROUPS;
    for (const key of keys) {
      const stale = this.#groupsByKey.get(key) ?? [];
      const ofKey = [...(this.#recordsByKey.get(key) ?? [])];
      const counting = buildTransactionGroup(ofKey);
      const fresh = counting ? [counting, ...buildUnmadeGroups(ofKey, counting)] : [];
      if (counting) this.#groupsByKey.set(key, fresh);
      else this.#groupsByKey.delete(key);
      if (isFew) this.#replace(stale, fresh);
    }
    if (!isFew) this.#groups = [...this.#groupsByKey.values()].flat().sort(byPlaceInList).reverse();
    return this;
  }

  #add(record: TransactionMeta): string {
    const key = getTransactionGroupKey(record);
    this.#recordsByKey.set(key, (this.#recordsByKey.get(key) ?? new Set<TransactionMeta>()).add(record));
    for (const identifier of identifiersOf(record)) this.#keyByIdentifier.set(identifier, key);
    return key;
  }

  #remove(record: TransactionMeta): string {
    const key = getTransactionGroupKey(record);
    const records = this.#recordsByKey.get(key);
    records?.delete(record);
    if (records?.size === 0) this.#recordsByKey.delete(key);
    for (const identifier of identifiersOf(record)) this.#keyByIdentifier.delete(identifier);
    return key;
  }

  #replace(stale: LocalTransactionGroup[], fresh: LocalTransactionGroup[]): void {
    for (const group of stale) this.#groups.splice(this.#groups.lastIndexOf(group), 1);
    for (const group of fresh) {
      const place = this.#groups.findLastIndex((other) => byPlaceInList(group, other) <= 0);
      this.#groups.splice(place + 1, 0, group);
    }
  }
}

/**
 * Compares two lists of records, both with the oldest first. Another order would be slower but give the same result.
 */
function compare(before: readonly TransactionMeta[], after: readonly TransactionMeta[]) {
  const removed: TransactionMeta[] = [];
  const added: TransactionMeta[] = [];
  // Skip the common start: nearly all changes are at the end.
  let start = 0;
  while (start < before.length && before[start] === after[start]) start += 1;
  for (let left = start, right = start; left < before.length || right < after.length; ) {
    const old = before[left];
    const next = after[right];
    if (old === next) {
      left += 1;
      right += 1;
    } else if (old && (!next || old.time <= next.time)) {
      removed.push(old);
      left += 1;
    } else if (next) {
      added.push(next);
      right += 1;
    }
  }
  return { removed, added };
}

/**
 * Whether a record gets a row. Unapproved and rejected transactions don't, nor do the steps of a payment, nor fee
 * payments, which appear as the fee of their transaction.
 */
function isListed(record: TransactionMeta): boolean {
  const { status, type } = record;
  return (
    !isStepOfPayment(record) &&
    status !== TransactionStatus.unapproved &&
    status !== TransactionStatus.rejected &&
    type !== TransactionType.gasPayment
  );
}

const isStepOfPayment = ({ paysFor }: TransactionMeta) => paysFor !== undefined;

const identifiersOf = (record: TransactionMeta) => [record.id.toLowerCase(), ...getPossibleHashes(record)];

function byPlaceInList(left: LocalTransactionGroup, right: LocalTransactionGroup): number {
  const rank = (group: LocalTransactionGroup) => (getLocalTransactionStatus(group) === 'pending' ? 0 : 1);
  return rank(left) - rank(right) || right.initialTransaction.time - left.initialTransaction.time;
}
