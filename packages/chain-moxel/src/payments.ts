import { Mutex } from '@nembra/controller-host';
import { KeyringEvent, type KeyringTransaction } from '@nembra/keyring-records';
import type { CaipAssetType } from '@nembra/primitives';
import { withKey } from './accounts';
import { ask, getServices } from './ask';
import { findAssets, toAmount } from './assets';
import { changeState, readState } from './store';
import { say } from './texts';
import {
  type Chain,
  type ChainAccount,
  type Movement,
  type Outcome,
  type Plan,
  Refusal,
  type SentTransaction,
  type SignedTransaction,
} from './types';

const RECENT = 10;
const DAY_MS = 86_400_000;
const MOST_REFERRED = 100;
const queues = new Map<string, Mutex>();
/** Names under which nothing was sent, as the wallet has been told. */
const givenUp = new Set<string>();

function getQueue(accountId: string): Mutex {
  const queue = queues.get(accountId) ?? new Mutex();
  queues.set(accountId, queue);
  return queue;
}

export async function getPending(accountId: string): Promise<SentTransaction[]> {
  return Object.values((await readState()).sent).filter((sent) => sent.accountId === accountId);
}

/** Signs what the user has agreed to. */
export async function signPlan(chain: Chain, account: ChainAccount, plan: Plan): Promise<SignedTransaction> {
  const pending = await getPending(account.id);
  const isTaken = plan.uses?.some((use) => pending.some(({ uses }) => uses?.includes(use)));
  if (isTaken) throw new Refusal('unavailable', say('paymentChanged'));
  const renewed = chain.renew ? await chain.renew(plan) : plan;
  return withKey(chain, account, (key) => chain.sign(renewed, key));
}

/**
 * Signs and sends. From before the first broadcast the transaction is kept, and from then on followed: the same bytes are
 * sent again until the chain has them or can no longer take them, so that nothing is paid twice.
 */
export function sendPlan(
  chain: Chain,
  account: ChainAccount,
  plan: Plan,
  reference?: string,
): Promise<SentTransaction> {
  return getQueue(account.id).run(async () => {
    // Whoever was told so may have paid again.
    if (reference !== undefined && givenUp.has(reference)) throw new Error('Nobody waits for this payment any more');
    const signed = await signPlan(chain, account, plan);
    const record = toRecord(chain, account, plan, signed.id);
    const sent: SentTransaction = { ...signed, accountId: account.id, sentAt: Date.now(), record };
    const takeBack = () =>
      changeState((state) => {
        delete state.sent[signed.id];
        if (reference !== undefined) delete state.referred[reference];
      });
    try {
      await changeState((state) => {
        state.sent[signed.id] = sent;
        if (reference !== undefined) {
          const older = Object.entries(state.referred).slice(-MOST_REFERRED);
          state.referred = {
            ...Object.fromEntries(older),
            [reference]: { id: signed.id, validUntil: signed.validUntil },
          };
        }
      }, true);
    } catch (error) {
      // The wallet may hold it all the same, and the next run would send what the user was told is not sent.
      await takeBack();
      throw error;
    }
    try {
      await chain.broadcast(signed);
    } catch (error) {
      // What the chain has taken already is refused as well: a browser sends again what it got no answer to.
      if (error instanceof Refusal && !(await isTaken(chain, signed))) {
        await takeBack();
        throw error;
      }
    }
    await tell(KeyringEvent.AccountTransactionsUpdated, { transactions: { [account.id]: [record] } });
    // It has left, whatever fails now. The wallet's next look at the account begins to follow it.
    await scheduleFollowing(sent.sentAt).catch(() => undefined);
    return sent;
  });
}

/**
 * Call it when the user is asked, and the returned function after the yes: it fails when the payment was made from another
 * device while the question was open.
 */
export function watchForPayment(chain: Chain, account: ChainAccount, plan: Plan): () => Promise<void> {
  const read = () =>
    Promise.all([
      chain.fetchBalances(account.address),
      chain.fetchTransactions(account, { limit: RECENT }),
      getPending(account.id),
    ]);
  let before: Awaited<ReturnType<typeof read>> | undefined;
  read().then(
    (found) => {
      before = found;
    },
    () => undefined,
  );
  return async () => {
    // Who has agreed sooner than this was read has left no time for another payment.
    if (!before) return;
    const [balances, history, pending] = before;
    const now = await chain.fetchBalances(account.address);
    const hasLeft = plan.sends.some(({ asset: { id } }) => (now.get(id) ?? 0n) < (balances.get(id) ?? 0n));
    if (!hasLeft) return;
    const known = new Set([...history.data, ...pending].map(({ id }) => id));
    const { data } = await chain.fetchTransactions(account, { limit: RECENT });
    const isPaid = data.some(({ id, status, to }) => !known.has(id) && status !== 'failed' && pays(to, plan));
    if (isPaid) throw new Refusal('unavailable', say('alreadyPaid'));
  };
}

const pays = (to: KeyringTransaction['to'], { sends }: Plan): boolean =>
  sends.every(({ address, amount, asset }) =>
    to.some((side) => {
      const wanted = toAmount(asset, amount);
      const { asset: paid } = side;
      return side.address === address && paid?.fungible && paid.type === wanted.type && paid.amount === wanted.amount;
    }),
  );

/** What was sent under a name of the wallet's. If it is nothing, then nothing will be. */
export function findSent(accountId: string, reference: string): Promise<string | undefined> {
  return getQueue(accountId).run(async () => {
    const { referred, sent } = await readState();
    if (!Object.hasOwn(referred, reference)) {
      givenUp.add(reference);
      return undefined;
    }
    const { id } = referred[reference]!;
    // The Moxel may have ended just before it left.
    if (sent[id]) await scheduleFollowing(Date.now()).catch(() => undefined);
    return id;
  });
}

/** Looks after all that is on its way, and tells the wallet how it ended. */
export async function followPayments(chain: Chain): Promise<void> {
  const sent = Object.values((await readState()).sent);
  if (sent.length === 0) return;
  // A locked wallet hears nothing, and would show what has failed as on its way for ever.
  const { lockCount } = await getServices();
  const { locked } = await ask<{ locked: boolean }>('moxel_getClientStatus');
  if (locked) return scheduleFollowing(0);
  const outcomes = await Promise.all(sent.map((one) => lookAfter(chain, one)));
  const settled = sent.flatMap((one, index) => (isFinal(outcomes[index]!) ? { one, outcome: outcomes[index]! } : []));
  if (settled.length > 0) {
    const { accounts } = await readState();
    for (const accountId of new Set(settled.map(({ one }) => one.accountId))) {
      const own = settled.filter(({ one }) => one.accountId === accountId);
      const records = own.map(({ one, outcome }) => settle(one.record, outcome));
      const account = accounts[accountId];
      // The chain's own record has the true time and fee.
      const history = account ? await readHistory(chain, account) : [];
      const known = new Set(history.map(({ id }) => id));
      const transactions = [...records.filter(({ id }) => !known.has(id)), ...history];
      await tell(KeyringEvent.AccountTransactionsUpdated, { transactions: { [accountId]: transactions } });
      if (account) await tellBalances(chain, account).catch(() => undefined);
    }
    if ((await getServices()).lockCount !== lockCount) return scheduleFollowing(0);
    await forget(settled.map(({ one }) => one.id));
  }
  const left = sent.filter(({ id }) => !settled.some(({ one }) => one.id === id));
  if (left.length > 0) await scheduleFollowing(Math.max(...left.map(({ sentAt }) => sentAt)));
}

/**
 * What the account holds now; what it held before and no longer does is there with nothing, so that the wallet does not go
 * on showing it. A change since the wallet was last told brings its transactions along.
 */
export async function readBalances(chain: Chain, account: ChainAccount) {
  const found = await chain.fetchBalances(account.address);
  const before = (await readState()).held[account.id];
  const gone = Object.keys(before ?? {}).map((id): [string, bigint] => [id, 0n]);
  const balances = new Map([...gone, ...found] as [CaipAssetType, bigint][]);
  const assets = await findAssets(chain, [...balances.keys()]);
  const lasting = [...balances].filter(([id]) => !chain.isPassing?.(id));
  const now = Object.fromEntries(lasting.map(([id, amount]) => [id, found.has(id) ? `${amount}` : GONE]));
  if (JSON.stringify(before) !== JSON.stringify(now)) {
    await changeState((state) => {
      state.held[account.id] = now;
    });
    if (before) void tellChange(chain, account, listHeld(chain, before), listHeld(chain, now));
  }
  return Object.fromEntries(
    assets.map((asset) => {
      const { unit, amount } = toAmount(asset, balances.get(asset.id)!);
      return [asset.id, { unit, amount }];
    }),
  );
}

/** In the place of an amount. */
const GONE = '';
export const isEmpty = (chain: Chain, amount: string | undefined): boolean =>
  amount === GONE || (amount === '0' && !chain.keepsEmpty);
const listHeld = (chain: Chain, held: Record<string, string>) =>
  Object.keys(held).filter((id) => !isEmpty(chain, held[id]));

/** The chain's history, with what it has not got yet before it. */
export async function listTransactions(
  chain: Chain,
  account: ChainAccount,
  page: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const found = await chain.fetchTransactions(account, page);
  if (page.next) return found;
  const known = new Set(found.data.map(({ id }) => id));
  const pending = (await getPending(account.id)).map(({ record }) => record).filter(({ id }) => !known.has(id));
  // The wallet asks after each unlock, which may be long before the next look.
  if (pending.length > 0) await scheduleFollowing(Date.now());
  return { data: [...pending.reverse(), ...found.data], next: found.next };
}

async function lookAfter(chain: Chain, sent: SentTransaction): Promise<Outcome> {
  try {
    const outcome = await chain.fetchOutcome(sent);
    if (outcome !== 'unknown') return outcome;
    // It may have been lost on the way, or the app was closed before it left.
    await chain.broadcast(sent);
    return 'pending';
  } catch {
    // A node that refuses or is silent says nothing about where the money is.
    return 'unknown';
  }
}

/** One about which nobody answers is followed like any other: who is told that it failed pays again. */
async function isTaken(chain: Chain, signed: SignedTransaction): Promise<boolean> {
  try {
    return !['unknown', 'expired'].includes(await chain.fetchOutcome(signed));
  } catch {
    return true;
  }
}

const isFinal = (outcome: Outcome) => ['confirmed', 'failed', 'expired'].includes(outcome);

function settle(record: KeyringTransaction, outcome: Outcome): KeyringTransaction {
  return { ...record, status: outcome === 'confirmed' ? 'confirmed' : 'failed' };
}

async function forget(ids: string[]): Promise<void> {
  await changeState((state) => {
    for (const id of ids) delete state.sent[id];
  });
}

async function tellBalances(chain: Chain, account: ChainAccount): Promise<void> {
  const balances = await readBalances(chain, account);
  await tell(KeyringEvent.AccountBalancesUpdated, { balances: { [account.id]: balances } });
}

async function tellChange(chain: Chain, account: ChainAccount, before: string[], now: string[]): Promise<void> {
  const added = now.filter((id) => !before.includes(id));
  const removed = before.filter((id) => !now.includes(id));
  if (added.length + removed.length > 0) {
    await tell(KeyringEvent.AccountAssetListUpdated, { assets: { [account.id]: { added, removed } } });
  }
  const transactions = await readHistory(chain, account);
  if (transactions.length === 0) return;
  await tell(KeyringEvent.AccountTransactionsUpdated, { transactions: { [account.id]: transactions } });
}

async function readHistory(chain: Chain, account: ChainAccount): Promise<KeyringTransaction[]> {
  try {
    return (await chain.fetchTransactions(account, { limit: RECENT })).data;
  } catch {
    return [];
  }
}

/** The wallet may be locked by now, or not know the account yet. It asks by itself later. */
async function tell(method: string, params: object): Promise<void> {
  await ask('moxel_manageAccounts', { method, params }).catch(() => undefined);
}

export const FOLLOW = 'followPayments';

/** Soon at first, and then ever more rarely. The wallet keeps the date, so that a closed app comes back to it. */
async function scheduleFollowing(sentAt: number): Promise<void> {
  const age = Date.now() - sentAt;
  const seconds = age < 60_000 ? 2 : age < 15 * 60_000 ? 15 : age < DAY_MS ? 60 : 600;
  const events = await ask<{ id: string; request: { method: string } }[]>('moxel_getBackgroundEvents');
  for (const { id, request } of events) {
    // One that is just being run is gone already.
    if (request.method === FOLLOW) await ask('moxel_cancelBackgroundEvent', { id }).catch(() => undefined);
  }
  await ask('moxel_scheduleBackgroundEvent', { duration: `PT${seconds}S`, request: { method: FOLLOW } });
}

function toRecord(chain: Chain, account: ChainAccount, plan: Plan, id: string): KeyringTransaction {
  const { sends, receives = [], fee } = plan;
  const side = (fallback: string) => (movement: Movement) => ({
    address: movement.address ?? fallback,
    asset: toAmount(movement.asset, movement.amount),
  });
  const own = ({ asset, amount }: Movement) => ({ address: account.address, asset: toAmount(asset, amount) });
  const isSwap = sends.length > 0 && receives.length > 0;
  return {
    id,
    chain: chain.scope,
    account: account.id,
    status: 'submitted',
    timestamp: Math.floor(Date.now() / 1000),
    type: plan.type ?? (isSwap ? 'swap' : sends.length > 0 ? 'send' : 'unknown'),
    from: sends.map(own),
    to: isSwap ? receives.map(own) : sends.map(side('')),
    fees: [{ type: 'base', asset: toAmount(chain.coin, fee) }],
  };
}
