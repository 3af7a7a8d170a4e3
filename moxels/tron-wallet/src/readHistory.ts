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

/** Coins and tokens are kept in two lists, whose parts of one transaction are put together. */
export async function readHistory(
  { node, tokens }: { node: Node; tokens: Tokens },
  account: ChainAccount,
  { limit, next }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const { address } = account;
  // A token's transfer is in both lists.
  const count = Math.min(2 * limit, HISTORY_PAGE);
  const query = `limit=${count}${next ? `&max_timestamp=${Number(next)}` : ''}`;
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
  const sorted = [...entries.values()].sort((a, b) => b.timestamp - a.timestamp);
  const last = sorted[limit - 1];
  // A block is never cut in two, so that the next page can begin before it.
  const page = last ? sorted.filter(({ timestamp }) => timestamp >= last.timestamp) : sorted;
  const hasMore = sorted.length > page.length || all.length === count || transfers.length === count;
  const ids = [...new Set(page.flatMap(({ movements }) => movements.map(({ assetId }) => assetId)))];
  const assets = new Map([coin, ...(await tokens.find(ids))].map((asset) => [asset.id, asset]));
  return {
    data: page.map((entry) => describe(entry, account, assets)),
    next: hasMore && page.length > 0 ? String(page.at(-1)!.timestamp - 1) : null,
  };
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
    const owner = toAddress(readBytes(contract.value, 1));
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
