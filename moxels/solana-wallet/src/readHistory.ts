import { type Asset, type Chain, type ChainAccount, getAsset, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { CONFIRMED, type Rpc } from './rpc';
import { findTokenAccounts, WRAPPED_COIN } from './tokenAccounts';

type Signature = { signature: string; slot: number; blockTime: number | null; err: unknown };
type TokenBalance = { accountIndex: number; mint: string; owner?: string; uiTokenAmount: { amount: string } };
type Details = {
  slot: number;
  blockTime: number | null;
  transaction: { message: { accountKeys: { pubkey: string }[] } };
  meta: {
    err: unknown;
    fee: number;
    preBalances: number[];
    postBalances: number[];
    preTokenBalances?: TokenBalance[] | null;
    postTokenBalances?: TokenBalance[] | null;
  };
} | null;

/** Tokens come in without naming their owner, so that the token accounts have to be asked as well. */
const MOST_TOKEN_ACCOUNTS = 12;
/** What a token account costs at most. A coin movement of that size beside a token is no payment. */
const SMALL_CHANGE = 5_000_000n;

export async function readHistory(
  chain: Chain,
  rpc: Rpc,
  account: ChainAccount,
  { limit, next }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const held = await findTokenAccounts(rpc, account.address);
  const places = [account.address, ...held.slice(0, MOST_TOKEN_ACCOUNTS).map(({ address }) => address)];
  const options = { ...CONFIRMED, limit, ...(next && { before: next }) };
  const lists = await Promise.all(places.map((place) => rpc<Signature[]>('getSignaturesForAddress', place, options)));
  const found = [...new Map(lists.flat().map((one) => [one.signature, one])).values()]
    .sort((a, b) => b.slot - a.slot)
    .slice(0, limit);
  const data = await Promise.all(found.map((one) => readOne(chain, rpc, account, one)));
  return { data: data.flatMap((one) => one ?? []), next: found.length === limit ? found.at(-1)!.signature : null };
}

async function readOne(
  chain: Chain,
  rpc: Rpc,
  account: ChainAccount,
  { signature }: Signature,
): Promise<KeyringTransaction | undefined> {
  const details = await rpcOrNothing(
    rpc<Details>('getTransaction', signature, {
      ...CONFIRMED,
      encoding: 'jsonParsed',
      maxSupportedTransactionVersion: 0,
    }),
  );
  if (!details) return undefined;
  const { meta, transaction, blockTime } = details;
  const keys = transaction.message.accountKeys.map(({ pubkey }) => pubkey);
  const own = account.address;
  const isPayer = keys[0] === own;
  const fee = isPayer ? BigInt(meta.fee) : 0n;

  /** By asset and then by owner. */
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
  const assets = new Map(
    (await Promise.all(main.map(({ id }) => rpcOrNothing(getAsset(chain, id as Asset['id']))))).flatMap((asset) =>
      asset ? [[asset.id as string, asset] as const] : [],
    ),
  );
  const known = main.filter(({ id }) => assets.has(id));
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
    fees: fee > 0n ? [{ type: 'base', asset: toAmount(chain.coin, fee) }] : [],
  };
}

/** One that cannot be read costs only itself. */
async function rpcOrNothing<Result>(asked: Promise<Result>): Promise<Result | undefined> {
  try {
    return await asked;
  } catch {
    return undefined;
  }
}
