import { type Asset, type ChainAccount, findPriced, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { bytesToHex } from '@noble/hashes/utils';
import { fromWord, toAddress } from './addresses';
import { type Node, readObject, readWhole } from './node';
import { readBytes } from './protobuf';
import { coin, HISTORY_PAGE, scope, type Tokens, toTokenId } from './tokens';
import { CONTRACT, readCall, readRawData, readStakedAmount, readTransfer } from './transactions';

type Movement = { from: string; to: string; amount: bigint; assetId: Asset['id'] };
type Entry = {
  id: string;
  timestamp: number;
  hasFailed: boolean;
  fee: bigint;
  isOwn: boolean;
  movements: Movement[];
  /** Where that does not follow from what moves. */
  type?: KeyringTransaction['type'];
};

/** So many pages are looked at for one. Strangers can name an account in any number of transactions. */
const MOST_PAGES = 4;

export async function readHistory(
  { node, tokens }: { node: Node; tokens: Tokens },
  account: ChainAccount,
  { limit, next }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const entries: Entry[] = [];
  let latest = next ? Number(next) : undefined;
  for (let pages = 0; pages < MOST_PAGES && entries.length < limit; pages += 1) {
    // A token's transfer is in both lists.
    const count = pages === 0 ? Math.min(2 * limit, HISTORY_PAGE) : HISTORY_PAGE;
    const read = await readEntries({ node, tokens }, account.address, { count, latest });
    entries.push(...read.entries);
    latest = read.latest;
    if (latest === undefined) break;
  }
  const last = entries[limit - 1];
  // A block is never cut in two, so that the next page can begin before it.
  const page = last ? entries.filter(({ timestamp }) => timestamp >= last.timestamp) : entries;
  if (last && page.length < entries.length) latest = last.timestamp - 1;
  const ids = [...new Set(page.flatMap(({ movements }) => movements.map(({ assetId }) => assetId)))];
  const assets = new Map([coin, ...(await tokens.find(ids))].map((asset) => [asset.id, asset]));
  return {
    data: page.map((entry) => describe(entry, account, assets)),
    next: latest === undefined ? null : String(latest),
  };
}

/**
 * Coins and tokens are kept in two lists, whose parts of one transaction are put together. One list may reach further back
 * than the other: the entries end where either does, and `latest` is the time from which on to read further.
 */
async function readEntries(
  { node, tokens }: { node: Node; tokens: Tokens },
  address: string,
  { count, latest }: { count: number; latest?: number },
): Promise<{ entries: Entry[]; latest?: number }> {
  const query = `limit=${count}${latest === undefined ? '' : `&max_timestamp=${latest}`}`;
  const [all, transfers] = await Promise.all([
    node.list(`${address}/transactions?${query}`),
    tokens.listTransfers(address, query),
  ]);
  const entries = new Map<string, Entry>();
  for (const transaction of all) {
    const entry = readEntry(transaction, address);
    if (entry) entries.set(entry.id, entry);
  }
  for (const { id, from, to, token, amount, timestamp } of transfers) {
    const known = entries.get(id) ?? { id, timestamp, hasFailed: false, fee: 0n, isOwn: false, movements: [] };
    // Anybody can write down that nothing went from this account to a look-alike of an address that it has paid.
    if (amount === 0n && !known.isOwn) continue;
    const movement = { from, to, amount, assetId: toTokenId(token) };
    const isRepeated = known.movements.some(
      (one) => one.assetId === movement.assetId && one.to === to && one.amount === amount,
    );
    entries.set(id, isRepeated ? known : { ...known, movements: [...known.movements, movement] });
  }

  for (const id of await findForged([...entries.values()], address)) entries.delete(id);
  const ends = [
    ...(all.length === count ? [Number(readWhole(all.at(-1)!.block_timestamp))] : []),
    ...(transfers.length === count ? [transfers.at(-1)!.timestamp] : []),
  ];
  const end = ends.length > 0 ? Math.max(...ends) : undefined;
  // What strangers have signed, and moves nothing of the account, is none of its own.
  const own = [...entries.values()]
    .filter(({ isOwn, movements }) => isOwn || movements.some(({ from, to }) => [from, to].includes(address)))
    .sort((a, b) => b.timestamp - a.timestamp);
  if (end === undefined) return { entries: own };
  // The block in which a list ends may have more, unless nothing else has been read.
  return end === latest
    ? { entries: own, latest: end - 1 }
    : { entries: own.filter(({ timestamp }) => timestamp > end), latest: end };
}

/**
 * Any contract can write down that this account has paid somebody, in the hope that the address is copied from there. What
 * the account has not signed itself is believed of tokens that are traded.
 */
async function findForged(entries: Entry[], address: string): Promise<string[]> {
  const taken = entries.filter(({ isOwn, movements }) => !isOwn && movements.some(({ from }) => from === address));
  if (taken.length === 0) return [];
  const traded = await findPriced([...new Set(taken.flatMap(({ movements }) => movements.map((one) => one.assetId)))]);
  return taken.flatMap(({ id, movements }) => (movements.some((one) => !traded.has(one.assetId)) ? id : []));
}

/** One that cannot be read costs only itself. */
function readEntry(transaction: Record<string, unknown>, address: string): Entry | undefined {
  try {
    const { txID: id, ret, raw_data_hex: raw, block_timestamp: timestamp } = transaction;
    if (typeof id !== 'string' || typeof raw !== 'string') return undefined;
    const { contractRet = 'SUCCESS', fee } = readObject(Array.isArray(ret) ? ret[0] : {});
    const hasFailed = contractRet !== 'SUCCESS';
    const { owner, list, type } = readMovements(raw, hasFailed);
    return {
      id,
      timestamp: Number(readWhole(timestamp)),
      hasFailed,
      fee: readWhole(fee),
      isOwn: owner === address,
      movements: list,
      type,
    };
  } catch {
    return undefined;
  }
}

/** In these a name stands before the owner: transfers of the old tokens, and new names for the account. */
const OWNER_IS_SECOND = [2, 10, 19];
const TRANSFER = /^a9059cbb([\da-f]{64})([\da-f]{64})$/;

/** What is no payment stays in the list without amounts. */
function readMovements(
  raw: string,
  hasFailed: boolean,
): { owner: string; list: Movement[]; type?: KeyringTransaction['type'] } {
  const { contract, feeLimit } = readRawData(raw);
  if (contract.kind === CONTRACT.transfer) {
    const { owner, to, amount } = readTransfer(contract);
    return { owner, list: [{ from: owner, to, amount, assetId: coin.id }] };
  }
  if (contract.kind !== CONTRACT.call) {
    const owner = toAddress(readBytes(contract.value, OWNER_IS_SECOND.includes(contract.kind) ? 2 : 1));
    const isStake = contract.kind === CONTRACT.stake;
    if (!isStake && contract.kind !== CONTRACT.unstake) return { owner, list: [] };
    const amount = readStakedAmount(contract);
    const [from, to] = isStake ? [owner, ''] : ['', owner];
    const type = isStake ? 'stake:deposit' : 'stake:withdraw';
    return { owner, list: [{ from, to, amount, assetId: coin.id }], type };
  }
  const { owner, contract: place, coins, data } = readCall(contract, feeLimit);
  const list = coins > 0n ? [{ from: owner, to: place, amount: coins, assetId: coin.id }] : [];
  // A token that didn't move is in no other list.
  const [, to, amount] = (hasFailed && TRANSFER.exec(bytesToHex(data))) || [];
  if (!to) return { owner, list };
  return {
    owner,
    list: [...list, { from: owner, to: fromWord(to), amount: BigInt(`0x${amount}`), assetId: toTokenId(place) }],
  };
}

function describe(
  { id, timestamp, hasFailed, fee, isOwn, movements, type }: Entry,
  account: ChainAccount,
  assets: ReadonlyMap<string, Asset>,
): KeyringTransaction {
  const own = movements.filter(({ from, to, assetId }) => assets.has(assetId) && [from, to].includes(account.address));
  const [given, taken] = [
    own.filter(({ from }) => from === account.address),
    own.filter(({ to }) => to === account.address),
  ];
  const isSwap = given.length > 0 && taken.length > 0;
  const side = (name: 'from' | 'to') =>
    (isSwap ? (name === 'from' ? given : taken) : own).map(({ amount, assetId, ...parties }) => ({
      address: isSwap ? account.address : parties[name],
      asset: toAmount(assets.get(assetId)!, amount),
    }));
  return {
    id,
    chain: scope,
    account: account.id,
    status: hasFailed ? 'failed' : 'confirmed',
    timestamp: Math.floor(timestamp / 1000),
    type: type ?? (isSwap ? 'swap' : given.length > 0 ? 'send' : taken.length > 0 ? 'receive' : 'unknown'),
    from: side('from'),
    to: side('to'),
    fees: isOwn && fee > 0n ? [{ type: 'base', asset: toAmount(coin, fee) }] : [],
  };
}
