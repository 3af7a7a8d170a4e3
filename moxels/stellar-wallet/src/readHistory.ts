/*
 * Turns the operations that Horizon lists for an account into the wallet's transaction records,
 * one for each transaction hash. readHistory walks the pages from a cursor and hands each record
 * to readRecord, which decides whether it concerns the account and has readMovements work out who
 * gave and who got what. Operations of the same transaction are then merged. readMovements and
 * readToken may throw: readRecord catches that and drops the one record. The cursor that is
 * returned belongs to the last record consumed, so the next call goes on right behind it.
 */
import { type ChainAccount, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { coin, scope, type Token, toAsset } from './assets';
import { type Horizon, readAmount, readObject } from './horizon';

type Side = KeyringTransaction['from'][number];
type Entry = { type: KeyringTransaction['type']; from: Side[]; to: Side[] };

/**
 * The limit of pages that are read for one page of the history: anyone can name an account in any number of
 * transactions.
 */
const MOST_PAGES = 4;
/**
 * The service has to grant this size in full, because a page shorter than requested is taken for
 * the end of the history.
 */
const LONGEST_PAGE = 200;

export async function readHistory(
  horizon: Horizon,
  account: ChainAccount,
  { limit, next = null }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  // A Map keeps the order of insertion, and setting a known key again does not move it, so
  // transactions stay in the order in which the service lists them.
  const found = new Map<string, KeyringTransaction>();
  let last = next;
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    // Some records are dropped and some share a transaction, so the first request asks for twice
    // the limit: 20 leads to 40 records, 150 to 200 rather than 300.
    const size = pages === 0 ? Math.min(2 * limit, LONGEST_PAGE) : LONGEST_PAGE;
    const records = await horizon.listOperations(account.address, { limit: size, next: last });
    for (const record of records) {
      // A transaction can contain several operations, which stay on one page.
      if (found.size === limit && !found.has(String(record.transaction_hash))) {
        // The record at hand is not consumed: `last` still points to the one before it, so the
        // next page starts with this transaction.
        return { data: [...found.values()], next: last };
      }
      const one = readRecord(record, account);
      const known = one && found.get(one.id);
      if (one) {
        // Only the sides are joined, while type, status and fees stay those of the operation read
        // first. Two payments in one transaction thus give two entries in `from` but a single fee.
        found.set(one.id, known ? { ...known, from: [...known.from, ...one.from], to: [...known.to, ...one.to] } : one);
      }
      // The cursor also moves past records that were dropped; otherwise the next request would
      // return them again.
      last = typeof record.paging_token === 'string' ? record.paging_token : last;
    }
    if (records.length < size) return { data: [...found.values()], next: null };
  }
  // Reached after four full pages that did not fill the limit. The data can then be short or even
  // empty although `next` is set, so an empty page does not mean the end.
  return { data: [...found.values()], next: last };
}

/** Undefined for a record that cannot be read, and for one that does not concern the account. */
function readRecord(record: Record<string, unknown>, account: ChainAccount): KeyringTransaction | undefined {
  try {
    const { transaction_hash: id, transaction_successful: isDone, created_at: at, transaction } = record;
    const { source_account: payer, fee_charged: fee } = readObject(transaction);
    const isOwn = payer === account.address;
    const movements = readMovements(record, account.address);
    // An operation can have a source other than the account that pays for the transaction, so both
    // are compared.
    const isForeign = !isOwn && record.source_account !== account.address;
    // A record can name the account without moving any of its assets.
    const isMoved = [...movements.from, ...movements.to].some(({ address }) => address === account.address);
    // A failed transaction counts only for the account that paid its fee. If the account is
    // neither payer nor source, one of its own balances must be involved.
    if (typeof id !== 'string' || (!isDone && !isOwn) || (isForeign && !isMoved)) return undefined;
    return {
      id,
      chain: scope,
      account: account.id,
      status: isDone ? 'confirmed' : 'failed',
      timestamp: Math.floor(Date.parse(String(at)) / 1000),
      ...movements,
      fees: isOwn ? [{ type: 'base', asset: toAmount(coin, BigInt(String(fee))) }] : [],
    };
  } catch {
    return undefined;
  }
}

function readMovements(record: Record<string, unknown>, own: string): Entry {
  const side = (address: unknown, amount: unknown, token?: Token): Side => ({
    address: String(address),
    asset: toAmount(toAsset(token), readAmount(amount)),
  });
  const kind = (from: unknown) => (from === own ? 'send' : 'receive');
  switch (record.type) {
    case 'payment': {
      const { from, to, amount } = record;
      const token = readToken(record);
      return { type: kind(from), from: [side(from, amount, token)], to: [side(to, amount, token)] };
    }
    case 'create_account': {
      const { funder, account, starting_balance: amount } = record;
      return { type: kind(funder), from: [side(funder, amount)], to: [side(account, amount)] };
    }
    case 'path_payment_strict_send':
    case 'path_payment_strict_receive': {
      const { from, to, amount, source_amount: given } = record;
      const sent = side(from, given, readToken(record, 'source_'));
      // Paying oneself along a path is an exchange: 10 of one asset leave and 3 of another arrive
      // at the same address. With two different parties it is a normal payment whose two sides can
      // differ in asset and amount.
      return { type: from === to ? 'swap' : kind(from), from: [sent], to: [side(to, amount, readToken(record))] };
    }
    case 'change_trust': {
      // A limit of zero removes the trust line. Nothing moves in either case, so the side below
      // has the amount 0 and serves to name the asset and its holder.
      const isOpened = readAmount(record.limit) > 0n;
      return {
        type: isOpened ? 'token:approve' : 'token:disapprove',
        from: [],
        to: [side(record.trustor, '0', readToken(record))],
      };
    }
    case 'account_merge': {
      const { account: from, amount, into: to } = record;
      // The amount is unknown while the service does not report it.
      const party = (address: unknown): Side =>
        amount === undefined ? { address: String(address), asset: null } : side(address, amount);
      return { type: kind(from), from: [party(from)], to: [party(to)] };
    }
    case 'clawback':
      // The amount is taken from the holder and ceases to exist, so there is no receiving side.
      return { type: 'send', from: [side(record.from, record.amount, readToken(record))], to: [] };
    case 'invoke_host_function': {
      // A contract can move the network's own assets too.
      const { asset_balance_changes: changes } = record;
      const moved = (Array.isArray(changes) ? changes.map(readObject) : []).filter(({ from, to }) =>
        [from, to].includes(own),
      );
      const given = moved.some(({ from }) => from === own);
      const taken = moved.some(({ to }) => to === own);
      // In a swap only the account's own entries are kept. If it gives 10 tokens to a pool and
      // gets 4 coins from it, `from` holds the 10 and `to` the 4; unfiltered, the pool's entries
      // would appear as well. If assets move in one direction only, both parties stay.
      const sides = (name: 'from' | 'to') =>
        moved
          .filter((change) => !(given && taken) || change[name] === own)
          .map((change) => side(change[name], change.amount, readToken(change)));
      const type = given && taken ? 'swap' : given ? 'send' : taken ? 'receive' : 'unknown';
      return { type, from: sides('from'), to: sides('to') };
    }
    default:
      // With no sides, such a record is kept only if the account paid for it or was its source.
      return { type: 'unknown', from: [], to: [] };
  }
}

/**
 * Undefined stands for the coin. The prefix `source_` selects the asset that was given in a path
 * payment. An asset without code or issuer throws, which drops the whole record.
 */
function readToken(record: Record<string, unknown>, prefix = ''): Token | undefined {
  const [type, code, issuer] = ['asset_type', 'asset_code', 'asset_issuer'].map((name) => record[`${prefix}${name}`]);
  if (type === 'native') return undefined;
  if (typeof code !== 'string' || typeof issuer !== 'string') throw new Error('This is no asset that the wallet knows');
  return { code, issuer };
}
