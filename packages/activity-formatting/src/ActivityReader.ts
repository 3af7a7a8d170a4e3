import type { AccountTransaction } from '@nembra/api-platform-client';
import { areAddressesEqual, type CaipChainId, getHexEvmChainId, type Hex, toEvmCaipChainId } from '@nembra/primitives';
import { isEmptyForeignTransaction, mapApiTransaction } from './api/mapApiTransaction';
import { withoutForgedPayments } from './api/withoutForgedPayments';
import { mergeActivityItemSponsoredFees } from './fees';
import { getActivityTokenAddress } from './fiat';
import { isPredictionsDollar, PREDICTIONS_DOLLAR } from './knownTokens';
import { getPossibleHashes } from './local/groups';
import { getCalledTokenAddress, getWithdrawalRecipient, mapLocalTransaction } from './local/mapLocalTransaction';
import { readExchange } from './local/readExchange';
import { readSentAmount } from './local/readSentAmount';
import { getLocalTransactionStatus } from './local/status';
import type { TransactionGroupIndex } from './local/TransactionGroupIndex';
import { mergeActivityItems, shouldPreferLocalActivityItem } from './mergeActivityItems';
import { getLocalGroup } from './readers';
import { applyTrades, findTrades, isArrivalOfTrade, isTradeUnderWay, type TradeHistory } from './trades';
import type { ActivityItem, ActivityKind, LocalTransactionGroup, TokenMetadata } from './types';

/** An account, with what the wallet knows beyond the records. */
export type ActivitySubject = {
  address: string;
  isHardwareWalletAccount?: boolean;
  /** Whether the network fees on a chain are paid for the account. */
  isFeeSponsored?(chainId: Hex): boolean;
  getNativeAssetSymbol(chainId: Hex): string | undefined;
  getTokenMetadata(chainId: Hex, address: string): TokenMetadata | undefined;
  /** Whether a token is listed, a default or added by the user. Any other token contract can forge payments. */
  isVouchedFor(chainId: Hex, address: string): boolean;
  /** Finds the balance outside the account that an address stands for when it sends or gets this token. */
  findBalance?(chainId: CaipChainId, address: string, token: string): OutsideBalance | undefined;
};

/** The user's balances outside the account. */
export type OutsideBalance = 'perps' | 'predictions' | 'money';

const FUNDS_KINDS: Record<OutsideBalance, Record<'send' | 'receive', ActivityKind>> = {
  perps: { send: 'perpsAddFunds', receive: 'perpsWithdrawFunds' },
  predictions: { send: 'predictionsAddFunds', receive: 'predictionsWithdrawFunds' },
  money: { send: 'moneyAddFunds', receive: 'moneyWithdrawFunds' },
};

export type ActivitySources = {
  local: TransactionGroupIndex;
  /** The loaded transactions of the accounts service, the newest first. */
  api: readonly AccountTransaction[];
  /** Whether the accounts service has older transactions. */
  hasOlder?: boolean;
  /**
   * Sources of ready-made items, each with the newest first. They replace other items with the same hash. With older
   * items to load, a source is complete down to its last item, or only since `completeSince`.
   */
  others?: readonly { items: readonly ActivityItem[]; hasOlder?: boolean; completeSince?: number }[];
  /** The swaps and bridges of the shown accounts. */
  trades?: TradeHistory;
};

export type ActivityWindow = {
  /** The maximum number of items, pending ones not counted. */
  limit: number;
  matches?: (item: ActivityItem) => boolean;
  /**
   * Includes items older than the last loaded page of a source. Rows can then appear between them when the next page
   * arrives.
   */
  showsGaps?: boolean;
};

/**
 * Builds an account's activity from its sources. It reads only as many records as requested, and returns the same
 * item object for the same records, so that a new transaction is cheap even in a long history.
 */
export class ActivityReader {
  readonly #subject: ActivitySubject;
  readonly #localItems = new WeakMap<LocalTransactionGroup, ActivityItem | null>();
  readonly #apiItems = new WeakMap<
    AccountTransaction,
    { local?: ActivityItem; isRefund: boolean; item?: ActivityItem }
  >();

  readonly #toldItems = new WeakMap<ActivityItem, { trades: ReturnType<typeof findTrades>; item: ActivityItem }>();

  constructor(subject: ActivitySubject) {
    this.#subject = subject;
  }

  /** Returns the newest matching items. `isFull` is false if fewer than `limit` are listed without a gap. */
  read(sources: ActivitySources, { limit, matches = () => true, showsGaps = false }: ActivityWindow) {
    const { others = [], trades = {} } = sources;
    // Compare before filtering: if the preferred item is filtered out, another item of the same transaction must not
    // appear instead.
    const isFirst = (item: ActivityItem) => (findOther(others, item.hash) ?? item) === item;
    const fits = (item: ActivityItem) => matches(item) && !isArrivalOfTrade(trades, item);
    const window = { limit, matches: (item: ActivityItem) => isFirst(item) && fits(item) };
    const tellOther = (item: ActivityItem) => (isFirst(item) ? this.#tell(item, sources) : undefined);
    const api = take(sources.api, (transaction) => this.#tell(this.#readApi(transaction, sources), sources), window);
    const local = take(sources.local.groups(), (group) => this.#tell(this.#readLocal(group, sources), sources), window);
    const bridges = this.#readTradesUnderWay(sources).filter((item) => matches(item) && !local.includes(item));
    // Leave out transactions that were already merged with their local item.
    const reported = new Set(api.map(({ raw }) => raw?.data));
    const merged = mergeActivityItems(
      api,
      [...local, ...bridges].filter(({ raw }) => !reported.has(raw?.data)),
      others.flatMap(({ items }) => [
        // Add all pending items: an order can be open longer than the shown history.
        ...indexOf(items)
          .pending.flatMap((item) => tellOther(item) ?? [])
          .filter(fits),
        ...take(items, (item) => (item.status === 'pending' ? undefined : tellOther(item)), { limit, matches: fits }),
      ]),
    );

    // The next page of a source would insert rows above items older than its last one. Ignore sources without matching
    // items here.
    const shown = others.filter(({ items }) => items.some(fits));
    const paged = [{ items: sources.api, hasOlder: sources.hasOlder, completeSince: undefined }, ...shown];
    const endOf = ({ items, hasOlder, completeSince }: (typeof paged)[number]) =>
      (hasOlder && (completeSince ?? items.at(-1)?.timestamp)) || 0;
    const horizon = Math.max(...paged.map(endOf));
    const pending = merged.filter(({ status }) => status === 'pending');
    const ended = merged.filter(({ status }) => status !== 'pending');
    const gapless = ended.filter(({ timestamp }) => timestamp >= horizon);
    const shownItems = (showsGaps ? ended : gapless).slice(0, limit);
    return { items: [...pending, ...shownItems], isFull: gapless.length >= limit };
  }

  /** Finds an item by the id of a local record, its own id or a transaction hash. */
  find(sources: ActivitySources, identifier: string): ActivityItem | undefined {
    const group = sources.local.find(identifier);
    const hashes = group?.transactions.flatMap(getPossibleHashes) ?? [identifier.toLowerCase()];
    const other = [identifier, ...hashes].map((key) => findOther(sources.others ?? [], key)).find(Boolean);
    if (other) return this.#tell(other, sources);
    const transaction = sources.api.find(({ hash }) => hashes.includes(hash));
    const item = (transaction && this.#readApi(transaction, sources)) ?? (group && this.#readLocal(group, sources));
    return this.#tell(item, sources);
  }

  /** Reads the pending trades: a bridge can take longer than the shown history. */
  #readTradesUnderWay(sources: ActivitySources): ActivityItem[] {
    const open = Object.values(sources.trades ?? {}).filter(isTradeUnderWay);
    const groups = new Set(open.flatMap(({ txMetaId }) => (txMetaId && sources.local.find(txMetaId)) || []));
    return [...groups].flatMap((group) => this.#tell(this.#readLocal(group, sources), sources) ?? []);
  }

  /** Adds the trades of an item. Returns the same object while the trades are unchanged. */
  #tell(item: ActivityItem | undefined, { trades: history }: ActivitySources): ActivityItem | undefined {
    const trades = item && history ? findTrades(history, item) : [];
    if (!item || trades.length === 0) return item;
    const known = this.#toldItems.get(item);
    if (known?.trades.length === trades.length && known.trades.every((trade, index) => trade === trades[index])) {
      return known.item;
    }
    const told = applyTrades(item, trades);
    this.#toldItems.set(item, { trades, item: told });
    return told;
  }

  #readLocal(group: LocalTransactionGroup, { local }: ActivitySources): ActivityItem | undefined {
    if (!this.#localItems.has(group))
      this.#localItems.set(group, this.#mapLocal(group, local.findPayer(group)) ?? null);
    return this.#localItems.get(group) ?? undefined;
  }

  #mapLocal(group: LocalTransactionGroup, payer: string | undefined): ActivityItem | undefined {
    const { address } = this.#subject;
    const { initialTransaction } = group;
    try {
      const item = this.#describeLocal(group);
      // The money account has no list of its own: its payments appear in the account that pays or receives.
      const { nembraPay, txParams } = initialTransaction;
      const payers = [txParams.from, payer, nembraPay?.payer, nembraPay?.fiat?.account];
      const owners = [...payers, getWithdrawalRecipient(initialTransaction)];
      return owners.some((owner) => areAddressesEqual(owner, address)) ? item : toReceived(item, address);
    } catch {
      // Show an unreadable record of an older version as a plain item, so that it doesn't break the list.
      return areAddressesEqual(initialTransaction.txParams.from, address) ? toPlainItem(group) : undefined;
    }
  }

  #describeLocal(group: LocalTransactionGroup): ActivityItem {
    const { isHardwareWalletAccount, getNativeAssetSymbol, getTokenMetadata } = this.#subject;
    const { chainId } = group.initialTransaction;
    const tokenAddress = getCalledTokenAddress({
      ...group.initialTransaction,
      txReceipt: group.primaryTransaction.txReceipt,
    });
    const item = mapLocalTransaction({
      ...group,
      isHardwareWalletAccount,
      nativeAssetSymbol: getNativeAssetSymbol(chainId),
      contractTokenMetadata: tokenAddress === undefined ? undefined : getTokenMetadata(chainId, tokenAddress),
    });
    return namePredictionsDollar(readExchange(item, group, (address) => getTokenMetadata(chainId, address)));
  }

  #readApi(transaction: AccountTransaction, sources: ActivitySources): ActivityItem | undefined {
    if (sources.local.isStep(transaction.hash)) return undefined;
    const group = sources.local.find(transaction.hash);
    if (!group && sources.local.mayCarryPending(transaction)) return undefined;
    const local = group && this.#readLocal(group, sources);
    const isRefund = sources.local.isRefund(transaction.hash);
    const known = this.#apiItems.get(transaction);
    if (known && known.local === local && known.isRefund === isRefund) return known.item;

    const reported = this.#mapApi(transaction, { isOwn: local !== undefined });
    const told = local && reported ? pair(local, reported) : reported && this.#nameFunds(reported, transaction);
    const item = told?.type === 'receive' && isRefund ? { ...told, data: { ...told.data, isRefund } } : told;
    this.#apiItems.set(transaction, { local, isRefund, item });
    return item;
  }

  /** Names deposits to and withdrawals from the user's other balances that another phone made. */
  #nameFunds(item: ActivityItem, { valueTransfers }: AccountTransaction): ActivityItem {
    const { type, chainId, data } = item;
    const token = data.token && getActivityTokenAddress(data.token);
    if (!token || (type !== 'send' && type !== 'receive')) return item;
    const find = (address: string | undefined, moved: string | undefined) =>
      address && moved ? this.#subject.findBalance?.(chainId, address, moved) : undefined;
    // A withdrawal can be converted on its way, and then comes from the converter.
    const senders = valueTransfers.flatMap(({ from, amount, contractAddress }) =>
      amount !== '0' && find(from, contractAddress) ? [from] : [],
    );
    const counterparties = type === 'send' ? [data.to] : senders;
    const balance = counterparties.map((address) => find(address, token)).find(Boolean);
    return balance ? namePredictionsDollar({ ...item, type: FUNDS_KINDS[balance][type] }) : item;
  }

  #mapApi(transaction: AccountTransaction, { isOwn }: { isOwn: boolean }): ActivityItem | undefined {
    const { address: subjectAddress, getTokenMetadata, isFeeSponsored, isVouchedFor } = this.#subject;
    const chainId = getHexEvmChainId(transaction.chainId);
    const findToken = (address?: string) => (chainId && address ? getTokenMetadata(chainId, address) : undefined);
    const isSponsored = chainId !== undefined && isFeeSponsored?.(chainId);
    const map = (told: AccountTransaction) => {
      const reading = { transaction: told, subjectAddress, isSponsored, calledToken: findToken(told.to) };
      return isEmptyForeignTransaction(reading) ? undefined : mapApiTransaction(reading);
    };
    const item = map(transaction);
    // Only check payments: swaps and sales are often sent by the other party.
    if (item?.type !== 'send' || isOwn || areAddressesEqual(transaction.from, subjectAddress)) return item;
    const isListed = (token: string) => chainId !== undefined && isVouchedFor(chainId, token);
    return map(withoutForgedPayments(transaction, { subjectAddress, isListed }));
  }
}

/** Deposits and withdrawals name the dollar like the bets between them. */
function namePredictionsDollar(item: ActivityItem): ActivityItem {
  const { token } = item.data;
  const isNamed = item.type === 'predictionsAddFunds' || item.type === 'predictionsWithdrawFunds';
  if (!isNamed || !token || !isPredictionsDollar(token.assetId)) return item;
  return { ...item, data: { ...item.data, token: { ...token, symbol: PREDICTIONS_DOLLAR } } };
}

type ItemIndex = { byKey: Map<string, ActivityItem>; pending: ActivityItem[] };

const indexes = new WeakMap<readonly ActivityItem[], ItemIndex>();

function findOther(others: NonNullable<ActivitySources['others']>, idOrHash: string | undefined) {
  if (!idOrHash) return undefined;
  return others.map(({ items }) => indexOf(items).byKey.get(toKey(idOrHash))).find(Boolean);
}

function indexOf(items: readonly ActivityItem[]): ItemIndex {
  const known = indexes.get(items);
  if (known) return known;
  const index: ItemIndex = { byKey: new Map(), pending: items.filter(({ status }) => status === 'pending') };
  for (const item of items) {
    for (const key of [item.id, item.hash]) if (key && !index.byKey.has(toKey(key))) index.byKey.set(toKey(key), item);
  }
  indexes.set(items, index);
  return index;
}

const toKey = (idOrHash: string) => (idOrHash.startsWith('0x') ? idOrHash.toLowerCase() : idOrHash);

const CLOCK_TOLERANCE_MS = 120_000;

/**
 * Merges the local and the reported item. It keeps the local time, so that its row doesn't move, unless the phone's
 * clock was wrong: its payments would stand above or below those that another phone made later.
 */
function pair(local: ActivityItem, reported: ActivityItem): ActivityItem {
  const item = tellBetter(local, reported);
  const isInPlace = item.status === 'pending' || Math.abs(local.timestamp - reported.timestamp) <= CLOCK_TOLERANCE_MS;
  return isInPlace ? item : { ...item, timestamp: reported.timestamp };
}

/** Chooses the more informative of two items of a transaction, with the time and the records of the local one. */
function tellBetter(local: ActivityItem, reported: ActivityItem): ActivityItem {
  // Believe the service if a transaction that the wallet had marked as failed was mined, or the user would pay again.
  const isGivenUp = local.status === 'failed' && !getLocalGroup(local)?.primaryTransaction.txReceipt;
  const hasArrivedAfterAll = isGivenUp && reported.status !== 'failed';
  if (!hasArrivedAfterAll && shouldPreferLocalActivityItem(local, reported)) return local;
  // Keep the local item while it is pending: the service does not know which payment was cancelled.
  if (local.status === 'pending') return local;
  // Keep the local fee if it includes a rollup's layer 1 fee, which the service doesn't report, or if a relay has paid it.
  const isOnlyKnownHere = !reported.data.fees || getLocalGroup(local)?.primaryTransaction.txReceipt?.l1Fee;
  const told =
    local.data.fees && isOnlyKnownHere
      ? { ...reported, data: { ...reported.data, fees: local.data.fees } }
      : mergeActivityItemSponsoredFees(local, reported);
  const record = getLocalGroup(local)?.primaryTransaction;
  const amount = told.type === 'send' && told.data.token && record && readSentAmount(record);
  const data = amount ? { ...told.data, token: { ...told.data.token, amount } } : told.data;
  return { ...told, data, raw: local.raw, timestamp: local.timestamp } as ActivityItem;
}

/** Makes an item without its record, because reading the record throws. */
function toPlainItem(group: LocalTransactionGroup): ActivityItem {
  const { id, hash } = group.primaryTransaction;
  const { chainId, time } = group.initialTransaction;
  const status = getLocalTransactionStatus(group);
  const item = { type: 'contractInteraction', status, timestamp: time, id, data: {} } as const;
  return { ...item, chainId: toEvmCaipChainId(chainId), ...(hash && { hash }) };
}

/** Converts a payment from another account of the wallet into the recipient's view. */
function toReceived(item: ActivityItem, recipient: string): ActivityItem | undefined {
  const { from, to, token } = item.data;
  if (item.type !== 'send' || item.status !== 'success' || !token || !areAddressesEqual(to, recipient))
    return undefined;
  return { ...item, type: 'receive', data: { from, to, token: { ...token, direction: 'in' } } };
}

function take<Source>(
  records: Iterable<Source>,
  toItem: (record: Source) => ActivityItem | undefined,
  { limit, matches }: Required<Pick<ActivityWindow, 'limit' | 'matches'>>,
): ActivityItem[] {
  const items: ActivityItem[] = [];
  let endedCount = 0;
  for (const record of records) {
    if (endedCount >= limit) break;
    const item = toItem(record);
    if (!item || !matches(item)) continue;
    items.push(item);
    if (item.status !== 'pending') endedCount += 1;
  }
  return items;
}
