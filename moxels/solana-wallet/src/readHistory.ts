import { type Chain, type ChainAccount, findAssets, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { type CaipAssetType, toBatches } from '@nembra/primitives';
import { CONFIRMED, NoAnswerError, type Rpc } from './rpc';
import { findTokenAccounts, WRAPPED_COIN } from './tokenAccounts';

type Signature = { signature: string; slot: number; blockTime: number | null; err: unknown };
type TokenBalance = { accountIndex: number; mint: string; owner?: string; uiTokenAmount: { amount: string } };
type Details = {
  slot: number;
  blockTime: number | null;
  transaction: { message: { accountKeys: { pubkey: string; signer: boolean }[] } };
  meta: {
    err: unknown;
    fee: number;
    preBalances: number[];
    postBalances: number[];
    preTokenBalances?: TokenBalance[] | null;
    postTokenBalances?: TokenBalance[] | null;
  };
} | null;

/** The limit of token accounts whose history is read for one page: every gift of a stranger opens one. */
const MOST_TOKEN_ACCOUNTS = 100;
const MOST_PLACES_AT_ONCE = 25;
/**
 * The highest deposit for a token account. A coin transfer up to this size beside a token transfer is not a payment.
 */
const SMALL_CHANGE = 5_000_000n;

/** The limit of transactions that are read for one page: anyone can name an account in any number of transactions. */
const MOST_READ = 200;
const MOST_AT_ONCE = 40;
/** Transactions of others that do not concern the account, so that they are not read again. */
const foreign = new Set<string>();

export async function readHistory(
  chain: Chain,
  rpc: Rpc,
  account: ChainAccount,
  { limit, next = null, changed = [] }: { limit: number; next?: string | null; changed?: readonly string[] },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  let places = [account.address, ...chooseTokenAccounts(await findTokenAccounts(rpc, account.address), changed)];
  const data: KeyringTransaction[] = [];
  let last = next;
  for (let [read, size] = [0, limit]; read < MOST_READ; [read, size] = [read + size, MOST_AT_ONCE]) {
    const { found, unfinished } = await listSignatures(rpc, places, { limit: size, ...(last && { before: last }) });
    places = unfinished;
    const answers = await Promise.allSettled(found.map((signature) => readOne(chain, rpc, account, signature)));
    for (const [index, answer] of answers.entries()) {
      if (data.length === limit) return { data, next: last };
      if (answer.status === 'rejected') {
        // The next page begins with the transaction that is missing.
        if (last === next) throw answer.reason;
        return { data, next: last };
      }
      last = found[index]!;
      if (answer.value) data.push(answer.value);
    }
    if (found.length < size) return { data, next: null };
    if (data.length === limit) break;
  }
  return { data, next: last };
}

/** The turn in which the history of each token account was read for the last time. */
const turns = new Map<string, number>();
let turn = 0;

/**
 * Incoming token payments do not name the owner, so the history of the token accounts is read as well: first of those
 * whose balance has changed, then of the others in turn.
 */
function chooseTokenAccounts(held: { address: string; mint: string }[], changed: readonly string[]): string[] {
  const mints = changed.map((id) => id.split(':').at(-1)!);
  const orderOf = ({ address, mint }: (typeof held)[number]) => (mints.includes(mint) ? -1 : (turns.get(address) ?? 0));
  const chosen = [...held].sort((one, other) => orderOf(one) - orderOf(other)).slice(0, MOST_TOKEN_ACCOUNTS);
  turn += 1;
  for (const { address } of chosen) turns.set(address, turn);
  return chosen.map(({ address }) => address);
}

/** The newest transactions of all places together. `unfinished` are the places that may have older ones. */
async function listSignatures(
  rpc: Rpc,
  places: string[],
  page: { limit: number; before?: string },
): Promise<{ found: string[]; unfinished: string[] }> {
  const options = { ...CONFIRMED, ...page };
  const lists: Signature[][] = [];
  for (const batch of toBatches(places, MOST_PLACES_AT_ONCE)) {
    const read = (place: string) => rpc<Signature[]>('getSignaturesForAddress', place, options);
    lists.push(...(await Promise.all(batch.map(read))));
  }
  const all = new Map(lists.flat().map((one) => [one.signature, one]));
  const sorted = [...all.values()].sort((a, b) => b.slot - a.slot);
  const found = sorted.slice(0, page.limit).map(({ signature }) => signature);
  const isUnfinished = (list: Signature[]) =>
    list.length === page.limit || list.some(({ signature }) => !found.includes(signature));
  return { found, unfinished: places.filter((_, index) => isUnfinished(lists[index]!)) };
}

/**
 * Undefined for a transaction that cannot be read, and for one that does not concern the account. Throws if the node
 * does not answer.
 */
async function readOne(
  chain: Chain,
  rpc: Rpc,
  account: ChainAccount,
  signature: string,
): Promise<KeyringTransaction | undefined> {
  const name = `${account.id} ${signature}`;
  if (foreign.has(name)) return undefined;
  try {
    const options = { ...CONFIRMED, encoding: 'jsonParsed', maxSupportedTransactionVersion: 0 };
    const details = await rpc<Details>('getTransaction', signature, options);
    const transaction = details && (await describe(chain, account, signature, details));
    if (details && !transaction) foreign.add(name);
    return transaction ?? undefined;
  } catch (error) {
    if (error instanceof NoAnswerError) throw error;
    return undefined;
  }
}

async function describe(
  chain: Chain,
  account: ChainAccount,
  signature: string,
  details: NonNullable<Details>,
): Promise<KeyringTransaction | undefined> {
  const { meta, transaction, blockTime } = details;
  const keys = transaction.message.accountKeys.map(({ pubkey }) => pubkey);
  const own = account.address;
  const isPayer = keys[0] === own;
  const fee = isPayer ? BigInt(meta.fee) : 0n;

  /** Changes by asset and then by owner. */
  const changes = new Map<string, Map<string, bigint>>();
  const add = (asset: string, owner: string, amount: bigint) => {
    const owners = changes.get(asset) ?? new Map<string, bigint>();
    changes.set(asset, owners.set(owner, (owners.get(owner) ?? 0n) + amount));
  };
  for (const [index, key] of keys.entries()) {
    const paid = index === 0 ? BigInt(meta.fee) : 0n;
    add(chain.coin.id, key, BigInt(meta.postBalances[index] ?? 0) - BigInt(meta.preBalances[index] ?? 0) + paid);
  }
  const tokens = (list: TokenBalance[] | null | undefined, sign: bigint) => {
    for (const { mint, owner, uiTokenAmount } of list ?? []) {
      if (owner && mint !== WRAPPED_COIN)
        add(`${chain.scope}/token:${mint}`, owner, sign * BigInt(uiTokenAmount.amount));
    }
  };
  tokens(meta.preTokenBalances, -1n);
  tokens(meta.postTokenBalances, 1n);

  const moved = [...changes].flatMap(([id, owners]) => {
    const amount = owners.get(own) ?? 0n;
    return amount === 0n ? [] : { id, amount, owners };
  });
  const isTokenMoved = moved.some(({ id }) => id !== chain.coin.id);
  const isSmallChange = ({ id, amount }: { id: string; amount: bigint }) =>
    isTokenMoved && id === chain.coin.id && (amount < 0n ? -amount : amount) <= SMALL_CHANGE;
  const main = moved.filter((one) => !isSmallChange(one));
  // The payer's coins for new token accounts are part of the costs, as Confirm has shown.
  const change = moved.find(isSmallChange)?.amount ?? 0n;
  const costs = change < 0n ? fee - change : fee;
  const assets = new Map(
    (
      await findAssets(
        chain,
        main.map(({ id }) => id as CaipAssetType),
      )
    ).map((asset) => [asset.id as string, asset]),
  );
  const known = main.filter(({ id }) => assets.has(id));
  const isSigned = transaction.message.accountKeys.some(({ pubkey, signer }) => pubkey === own && signer);
  // A collectible has no amount to show, but was still transferred.
  if (moved.length === 0 && !isSigned) return undefined;
  const isIn = known.some(({ amount }) => amount > 0n);
  const isOut = known.some(({ amount }) => amount < 0n);
  const amountOf = (id: string, amount: bigint) => toAmount(assets.get(id)!, amount < 0n ? -amount : amount);
  const others = ({ id, amount, owners }: (typeof known)[number]) =>
    [...owners]
      .filter(([owner, change]) => owner !== own && change !== 0n && change > 0n !== amount > 0n)
      .map(([owner, change]) => ({ address: owner, asset: amountOf(id, change) }));
  const ownSide = (side: typeof known) => side.map(({ id, amount }) => ({ address: own, asset: amountOf(id, amount) }));
  const [given, taken] = [known.filter(({ amount }) => amount < 0n), known.filter(({ amount }) => amount > 0n)];
  const isSwap = isIn && isOut;
  return {
    id: signature,
    chain: chain.scope,
    account: account.id,
    status: meta.err ? 'failed' : 'confirmed',
    timestamp: blockTime,
    type: isSwap ? 'swap' : isOut ? 'send' : isIn ? 'receive' : 'unknown',
    from: isSwap || isOut ? ownSide(given) : taken.flatMap(others),
    to: isSwap || isIn ? ownSide(taken) : given.flatMap(others),
    fees: costs > 0n ? [{ type: 'base', asset: toAmount(chain.coin, costs) }] : [],
  };
}
