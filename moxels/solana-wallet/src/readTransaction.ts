import {
  type Asset,
  type Chain,
  type ChainAccount,
  getAsset,
  type Movement,
  type Plan,
  Refusal,
} from '@nembra/chain-moxel';
import { getAddressEncoder, address as toAddress } from '@solana/kit';
import { type AccountInfo, CONFIRMED, type Rpc, type WithContext } from './rpc';
import { say } from './texts';
import { readAccounts, readMint, readTokenAccount, STAKE_PROGRAM, SYSTEM_PROGRAM, WRAPPED_COIN } from './tokenAccounts';
import { decodeTransaction, fetchFee, getSigners, isLasting, lendsSignature, listAccounts } from './transactions';

type Simulation = { err: unknown; accounts: AccountInfo[] | null };
const MOST_ACCOUNTS_AT_ONCE = 100;

/**
 * Finds the effect of a transaction on the account, for any program. A program may use the signature for anything, so
 * the node simulates the transaction, and all accounts that it names are compared before and after: it cannot change
 * any others.
 */
export async function readTransaction(chain: Chain, rpc: Rpc, text: string, account: ChainAccount): Promise<Plan> {
  const transaction = decodeTransaction(text);
  const own = account.address;
  if (!getSigners(transaction).includes(own)) throw new Error('This account is not asked to sign');
  const { addresses, writable } = await listAccounts(rpc, transaction);
  if (addresses.length > MOST_ACCOUNTS_AT_ONCE) throw new Error('The transaction names too many accounts');
  const [before, fee, { value: simulation }] = await Promise.all([
    readAccounts(rpc, addresses),
    fetchFee(rpc, text),
    rpc<WithContext<Simulation>>('simulateTransaction', text, {
      ...CONFIRMED,
      encoding: 'base64',
      sigVerify: false,
      replaceRecentBlockhash: true,
      accounts: { encoding: 'base64', addresses },
    }),
  ]);
  const isPayer = getSigners(transaction)[0] === own;
  const { err, accounts: after } = simulation;
  const isLent = lendsSignature(transaction, own);
  // An attacker with the signature could later make a failing transaction succeed, by sending money to the account.
  const exposes =
    isLent || err || !after
      ? await findExposed(
          chain,
          own,
          addresses.flatMap((place, index) => (writable.has(place) ? { place, info: before[index] ?? null } : [])),
        )
      : [];
  const plan: Plan = { unsigned: text, sends: [], fee: isPayer ? fee : 0n, exposes, lendsSignature: isLent };
  const unread: string[] = isLasting(transaction) ? [say('neverExpires')] : [];
  if (err || !after) return { ...plan, unread: [...unread, say('wouldFail')] };

  const changes = new Map<string, bigint>();
  const add = (id: string, amount: bigint) => changes.set(id, (changes.get(id) ?? 0n) + amount);
  let deposits = 0n;
  let changesDeposit = false;
  for (const [index, place] of addresses.entries()) {
    const [old, next] = [before[index] ?? null, after[index] ?? null];
    const lamports = BigInt(next?.lamports ?? 0) - BigInt(old?.lamports ?? 0);
    if (place === own) {
      add(chain.coin.id, lamports + plan.fee);
      // An account with data or another owner can no longer pay, and its new owner may take its coins.
      const isTaken = next && next.lamports > 0 && (next.owner !== SYSTEM_PROGRAM || next.data[0] !== '');
      if (isTaken) unread.push(say('handsOver'));
      continue;
    }
    const [had, has] = [readTokenAccount(old), readTokenAccount(next)];
    const wasOwn = had?.owner === own;
    if (!wasOwn && has?.owner !== own) {
      // Staked coins, for example, are in accounts of other programs, which contain the owner's address.
      const isNamed = countNames(old, own) > 0;
      const isLess = countNames(next, own) < countNames(old, own) || (isNamed && lamports < 0n);
      // A stake can be locked for someone else while it still contains the owner's address.
      const isStakeChanged = isNamed && old?.owner === STAKE_PROGRAM && old.data[0] !== next?.data[0];
      if ((isLess || isStakeChanged) && !had) unread.push(say('changesOther'));
      // This may be a deposit that is assigned to someone else, but many honest trades change such an account too.
      if (isLent && isNamed && !had && old?.data[0] !== next?.data[0]) changesDeposit = true;
      continue;
    }
    if (wasOwn && has && has.owner !== own) unread.push(say('handsTokensOver'));
    if (has?.owner === own) {
      const isSameDelegate = has.delegate === had?.delegate;
      if (has.delegate && !(isSameDelegate && has.delegated <= had!.delegated)) unread.push(say('letsSpend'));
      const isClosable = has.closeAuthority && has.closeAuthority !== own && has.closeAuthority !== had?.closeAuthority;
      if (isClosable) unread.push(say('letsClose'));
    }
    // Closing a token account pays out its coins. For wrapped coins these are also the tokens.
    add(chain.coin.id, (has?.owner === own ? BigInt(next!.lamports) : 0n) - (wasOwn ? BigInt(old!.lamports) : 0n));
    const { mint } = (has ?? had)!;
    if (mint === WRAPPED_COIN) continue;
    add(`${chain.scope}/token:${mint}`, (has?.owner === own ? has.amount : 0n) - (wasOwn ? had.amount : 0n));
    if (!had && has) deposits += lamports;
  }

  const findNew = (id: string) => readMint(after[addresses.findIndex((place) => id.endsWith(`:${place}`))] ?? null);
  const movements = await Promise.all(
    [...changes].flatMap(([id, amount]) =>
      amount === 0n
        ? []
        : findAsset(chain, id as Asset['id'], findNew(id)?.decimals).then((asset): Movement => ({ asset, amount })),
    ),
  );
  return {
    ...plan,
    changesDeposit,
    sends: movements.flatMap(({ asset, amount }) => (amount < 0n ? { asset, amount: -amount } : [])),
    receives: movements.filter(({ amount }) => amount > 0n),
    ...(deposits > 0n && { costs: [{ label: say('deposit'), amount: deposits }] }),
    ...(unread.length > 0 && { unread: [...new Set(unread)] }),
  };
}

/**
 * The assets that the transaction could change. A program may behave differently in the simulation, but it can never
 * change accounts that the transaction does not list as writable.
 */
async function findExposed(
  chain: Chain,
  own: string,
  changeable: { place: string; info: AccountInfo }[],
): Promise<Movement[]> {
  const totals = new Map<Asset['id'], bigint>();
  const add = (id: Asset['id'], amount: bigint) => amount > 0n && totals.set(id, (totals.get(id) ?? 0n) + amount);
  for (const { place, info } of changeable) {
    const held = readTokenAccount(info);
    const isStake = info?.owner === STAKE_PROGRAM && countNames(info, own) > 0;
    if (place === own || isStake || (held?.owner === own && held.mint === WRAPPED_COIN)) {
      add(chain.coin.id, BigInt(info?.lamports ?? 0));
    } else if (held?.owner === own) add(`${chain.scope}/token:${held.mint}`, held.amount);
  }
  return Promise.all([...totals].map(async ([id, amount]) => ({ asset: await findAsset(chain, id), amount })));
}

/** Collectibles are not assets, and a token may be created by the transaction itself. Both can be transferred too. */
async function findAsset(chain: Chain, id: Asset['id'], decimals = 0): Promise<Asset> {
  try {
    return await getAsset(chain, id);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { id, decimals, symbol: id.split(':').at(-1)!, name: '' };
  }
}

/** Counts how often an account's data contain an address. */
function countNames(info: AccountInfo, address: string): number {
  if (!info?.data[0]) return 0;
  const name = Array.from(getAddressEncoder().encode(toAddress(address)), (byte) => String.fromCharCode(byte)).join('');
  return atob(info.data[0]).split(name).length - 1;
}
