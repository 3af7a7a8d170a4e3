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
  /** Set when the type does not follow from the movements. */
  type?: KeyringTransaction['type'];
  /** Whether it claims coins. Only its receipt contains the amount. */
  isClaim?: boolean;
};

/**
 * The limit of pages that are read for one page of the history: anyone can name an account in any number of
 * transactions.
 */
const MOST_PAGES = 4;

export async function readHistory(
  { node, tokens }: { node: Node; tokens: Tokens },
  account: ChainAccount,
  { limit, next }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const entries: Entry[] = [];
  let latest = next ? Number(next) : undefined;
  for (let pages = 0; pages < MOST_PAGES && entries.length < limit; pages += 1) {
    // A token transfer is in both lists.
    const count = pages === 0 ? Math.min(2 * limit, HISTORY_PAGE) : HISTORY_PAGE;
    const read = await readEntries({ node, tokens }, account.address, { count, latest });
    entries.push(...read.entries);
    latest = read.latest;
    if (latest === undefined) break;
  }
  const last = entries[limit - 1];
  // Transactions of one block stay on one page, so that the next page can begin with the block before.
  const own = last ? entries.filter(({ timestamp }) => timestamp >= last.timestamp) : entries;
  if (last && own.length < entries.length) latest = last.timestamp - 1;
  const page = await Promise.all(own.map((entry) => (entry.isClaim ? addClaimed(node, entry, account) : entry)));
  const ids = [...new Set(page.flatMap(({ movements }) => movements.map(({ assetId }) => assetId)))];
  const assets = new Map([coin, ...(await tokens.find(ids))].map((asset) => [asset.id, asset]));
  return {
    data: page.map((entry) => describe(entry, account, assets)),
    next: latest === undefined ? null : String(latest),
  };
}

/** The claimed amounts by transaction. They never change, and the history is read often. */
const claimed = new Map<string, bigint>();

async function addClaimed(node: Node, entry: Entry, { address }: ChainAccount): Promise<Entry> {
  const amount = claimed.get(entry.id) ?? (await node.fetchReceipt(entry.id).catch(() => undefined))?.claimed;
  if (!amount) return entry;
  claimed.set(entry.id, amount);
  return { ...entry, movements: [{ from: '', to: address, amount, assetId: coin.id }] };
}

/**
 * Coins and tokens are in two lists, whose parts of one transaction are merged. One list may go back further than the
 * other, so the entries end where the first list ends. `latest` is the time at which to continue.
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
    // Anyone can create a record of a zero transfer from this account to an address that looks like a known one.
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
  // Leaves out transactions of others that move nothing of the account.
  const own = [...entries.values()]
    .filter(({ isOwn, movements }) => isOwn || movements.some(({ from, to }) => [from, to].includes(address)))
    .sort((a, b) => b.timestamp - a.timestamp);
  if (end === undefined) return { entries: own };
  // A list may end in the middle of a block, so the next page reads that block again, unless nothing else was read.
  return end === latest
    ? { entries: own, latest: end - 1 }
    : { entries: own.filter(({ timestamp }) => timestamp > end), latest: end };
}

/**
 * Any contract can record a false payment by this account, so that the user copies the recipient's address. Without
 * the account's own signature, transfers are trusted only for tokens that are traded.
 */
async function findForged(entries: Entry[], address: string): Promise<string[]> {
  const taken = entries.filter(({ isOwn, movements }) => !isOwn && movements.some(({ from }) => from === address));
  if (taken.length === 0) return [];
  const traded = await findPriced([...new Set(taken.flatMap(({ movements }) => movements.map((one) => one.assetId)))]);
  return taken.flatMap(({ id, movements }) => (movements.some((one) => !traded.has(one.assetId)) ? id : []));
}

/** Undefined for a transaction that cannot be read. */
function readEntry(transaction: Record<string, unknown>, address: string): Entry | undefined {
  try {
    const { txID: id, ret, raw_data_hex: raw, block_timestamp: timestamp } = transaction;
    if (typeof id !== 'string' || typeof raw !== 'string') return undefined;
    const { contractRet = 'SUCCESS', fee } = readObject(Array.isArray(ret) ? ret[0] : {});
    const hasFailed = contractRet !== 'SUCCESS';
    const { owner, list, ...kind } = readMovements(raw, hasFailed);
    return {
      id,
      timestamp: Number(readWhole(timestamp)),
      hasFailed,
      fee: readWhole(fee),
      isOwn: owner === address,
      movements: list,
      ...kind,
    };
  } catch {
    return undefined;
  }
}

/**
 * In these contracts the owner is the second field, after a name: transfers of the old tokens, and renaming the
 * account.
 */
const OWNER_IS_SECOND = [2, 10, 19];
const TRANSFER = /^a9059cbb([\da-f]{64})([\da-f]{64})$/;

/** Transactions that are not payments are listed without amounts. */
function readMovements(
  raw: string,
  hasFailed: boolean,
): { owner: string; list: Movement[] } & Pick<Entry, 'type' | 'isClaim'> {
  const { contract, feeLimit } = readRawData(raw);
  if (contract.kind === CONTRACT.transfer) {
    const { owner, to, amount } = readTransfer(contract);
    return { owner, list: [{ from: owner, to, amount, assetId: coin.id }] };
  }
  if (contract.kind !== CONTRACT.call) {
    const owner = toAddress(readBytes(contract.value, OWNER_IS_SECOND.includes(contract.kind) ? 2 : 1));
    if (contract.kind === CONTRACT.claim) return { owner, list: [], type: 'stake:claim', isClaim: true };
    if (contract.kind === CONTRACT.vote) return { owner, list: [], type: 'stake:vote' };
    if (contract.kind === CONTRACT.claimRewards) return { owner, list: [], type: 'receive', isClaim: true };
    const isStake = contract.kind === CONTRACT.stake;
    if (!isStake && contract.kind !== CONTRACT.unstake) return { owner, list: [] };
    const amount = readStakedAmount(contract);
    const [from, to] = isStake ? [owner, ''] : ['', owner];
    const type = isStake ? 'stake:deposit' : 'stake:withdraw';
    return { owner, list: [{ from, to, amount, assetId: coin.id }], type };
  }
  const { owner, contract: place, coins, data } = readCall(contract, feeLimit);
  const list = coins > 0n ? [{ from: owner, to: place, amount: coins, assetId: coin.id }] : [];
  // A failed token transfer is not in the other list.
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
