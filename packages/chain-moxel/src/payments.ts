import { Mutex, wait } from '@nembra/controller-host';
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
const MOST_RENEWALS = 10;
const NEXT_BLOCK_MS = 500;
const queues = new Map<string, Mutex>();
/** References that were reported to the wallet as not sent. */
const givenUp = new Set<string>();

function getQueue(accountId: string): Mutex {
  const queue = queues.get(accountId) ?? new Mutex();
  queues.set(accountId, queue);
  return queue;
}

export async function getPending(accountId: string): Promise<SentTransaction[]> {
  return Object.values((await readState()).sent).filter((sent) => sent.accountId === accountId);
}

/** Signs what the user has approved. The chain has not had the same transaction yet, so that it is a new payment. */
export async function signPlan(chain: Chain, account: ChainAccount, plan: Plan): Promise<SignedTransaction> {
  const pending = await getPending(account.id);
  const isTaken = plan.uses?.some((use) => pending.some(({ uses }) => uses?.includes(use)));
  if (isTaken) throw new Refusal('unavailable', say('paymentChanged'));
  const { referred } = await readState();
  const sent = [...pending, ...Object.values(referred)].map(({ id }) => id);
  for (let renewals = 0; renewals <= MOST_RENEWALS; renewals += 1) {
    // Two equal payments that refer to the same block would be one transaction, and the chain would make only one.
    if (renewals > 0) await wait(NEXT_BLOCK_MS);
    const renewed = chain.renew ? await chain.renew(plan) : plan;
    const signed = await withKey(chain, account, (key) => chain.sign(renewed, key));
    // A site may repeat a finished transaction. The chain makes it once, and its id is the answer again.
    if (!sent.includes(signed.id) || renewed.isFinished) return signed;
    // Without a renewal, the transaction stays the same.
    if (renewed === plan) break;
  }
  throw new Refusal('unavailable', say('paymentChanged'));
}

/**
 * Signs and sends a transaction. It is stored before the first broadcast, then followed: the same bytes are sent again
 * until the chain has them or can no longer accept them, so that nothing is paid twice.
 */
export function sendPlan(
  chain: Chain,
  account: ChainAccount,
  plan: Plan,
  reference?: string,
): Promise<SentTransaction> {
  return getQueue(account.id).run(async () => {
    // The user was told that this payment was not sent, and may have paid again.
    if (reference !== undefined && givenUp.has(reference)) throw new Error('Nobody waits for this payment any more');
    const signed = await signPlan(chain, account, plan);
    const record = toRecord(chain, account, plan, signed.id);
    const sent: SentTransaction = { ...signed, accountId: account.id, sentAt: Date.now(), record };
    const name = reference ?? signed.id;
    const takeBack = () =>
      changeState((state) => {
        delete state.sent[signed.id];
        delete state.referred[name];
      });
    try {
      await changeState((state) => {
        state.sent[signed.id] = sent;
        const older = Object.entries(state.referred).slice(-MOST_REFERRED);
        state.referred = { ...Object.fromEntries(older), [name]: { id: signed.id, validUntil: signed.validUntil } };
      }, true);
    } catch (error) {
      // The wallet may have stored it despite the error. The next run would then send a payment that was reported as
      // failed.
      await takeBack();
      throw error;
    }
    try {
      await chain.broadcast(signed);
    } catch (error) {
      // A node also refuses a transaction that it already has, for example when the browser repeated the request.
      if (error instanceof Refusal && !(await isTaken(chain, signed))) {
        await takeBack();
        throw error;
      }
    }
    await tell(KeyringEvent.AccountTransactionsUpdated, { transactions: { [account.id]: [record] } });
    // The transaction has left, so a failure here must not be reported. Following it starts with the wallet's next
    // request for the account.
    await scheduleFollowing(sent.sentAt).catch(() => undefined);
    return sent;
  });
}

/** The transaction sent under one of the wallet's references. If there is none, it will not be sent later either. */
export function findSent(accountId: string, reference: string): Promise<string | undefined> {
  return getQueue(accountId).run(async () => {
    const { referred, sent } = await readState();
    if (!Object.hasOwn(referred, reference)) {
      givenUp.add(reference);
      return undefined;
    }
    const { id } = referred[reference]!;
    // The Moxel may have stopped just before sending it.
    if (sent[id]) await scheduleFollowing(Date.now()).catch(() => undefined);
    return id;
  });
}

/** Checks all pending transactions, and reports to the wallet how they ended. */
export async function followPayments(chain: Chain): Promise<void> {
  const sent = Object.values((await readState()).sent);
  if (sent.length === 0) return;
  // A locked wallet receives no reports, and would show a failed payment as pending for ever.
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
      // The chain's own record has the exact time and fee.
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
 * Returns the account's balances. An asset that is gone is included with zero, so that the wallet stops showing it, and
 * one that gives no answer keeps its last balance. If something changed since the last report, the transactions are
 * reported too.
 */
export async function readBalances(chain: Chain, account: ChainAccount) {
  const readHeld = async () => (await readState()).held[account.id];
  const known = Object.keys((await readHeld()) ?? {}) as CaipAssetType[];
  const found = await chain.fetchBalances(account.address, known);
  const before = await readHeld();
  const last = Object.entries(before ?? {}).map(([id, amount]) => [id, found.has(id as never) ? BigInt(amount) : 0n]);
  const answered = [...found].filter(([, amount]) => amount !== undefined);
  const balances = new Map([...last, ...answered] as [CaipAssetType, bigint][]);
  const assets = await findAssets(chain, [...balances.keys()]);
  const lasting = [...balances].filter(([id]) => !chain.isPassing?.(id));
  const now = Object.fromEntries(lasting.map(([id, amount]) => [id, found.has(id) ? `${amount}` : GONE]));
  if (JSON.stringify(before) !== JSON.stringify(now)) {
    await changeState((state) => {
      state.held[account.id] = now;
    });
    if (before) void tellChange(chain, account, before, now);
  }
  return Object.fromEntries(
    assets.map((asset) => {
      const { unit, amount } = toAmount(asset, balances.get(asset.id)!);
      return [asset.id, { unit, amount }];
    }),
  );
}

/** Stands for the amount of an asset that is gone. */
const GONE = '';
export const isEmpty = (chain: Chain, amount: string | undefined): boolean =>
  amount === GONE || (amount === '0' && !chain.keepsEmpty);
const listHeld = (chain: Chain, held: Record<string, string>) =>
  Object.keys(held).filter((id) => !isEmpty(chain, held[id]));

/** The chain's history, after the pending transactions that it does not have yet. */
export async function listTransactions(
  chain: Chain,
  account: ChainAccount,
  page: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const found = await chain.fetchTransactions(account, page);
  if (page.next) return found;
  const known = new Set(found.data.map(({ id }) => id));
  const pending = (await getPending(account.id)).map(({ record }) => record).filter(({ id }) => !known.has(id));
  // The wallet calls this after each unlock; the next scheduled check may be much later.
  if (pending.length > 0) await scheduleFollowing(Date.now());
  return { data: [...pending.reverse(), ...found.data], next: found.next };
}

async function lookAfter(chain: Chain, sent: SentTransaction): Promise<Outcome> {
  try {
    const outcome = await chain.fetchOutcome(sent);
    if (outcome !== 'unknown') return outcome;
    // The transaction may have been lost, or the app was closed before sending it.
    await chain.broadcast(sent);
    return 'pending';
  } catch {
    // A node that refuses or does not answer says nothing about where the money is.
    return 'unknown';
  }
}

/** Without an answer the transaction counts as accepted: if it were reported as failed, the user would pay again. */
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

type Held = Record<string, string>;

async function tellChange(chain: Chain, account: ChainAccount, before: Held, now: Held): Promise<void> {
  const [heldBefore, heldNow] = [listHeld(chain, before), listHeld(chain, now)];
  const added = heldNow.filter((id) => !heldBefore.includes(id));
  const removed = heldBefore.filter((id) => !heldNow.includes(id));
  if (added.length + removed.length > 0) {
    await tell(KeyringEvent.AccountAssetListUpdated, { assets: { [account.id]: { added, removed } } });
  }
  const changed = Object.keys(now).filter((id) => now[id] !== before[id]);
  const transactions = await readHistory(chain, account, changed);
  if (transactions.length === 0) return;
  await tell(KeyringEvent.AccountTransactionsUpdated, { transactions: { [account.id]: transactions } });
}

async function readHistory(
  chain: Chain,
  account: ChainAccount,
  changed?: readonly string[],
): Promise<KeyringTransaction[]> {
  try {
    return (await chain.fetchTransactions(account, { limit: RECENT, changed })).data;
  } catch {
    return [];
  }
}

/** The wallet may be locked, or not know the account yet. It requests the data itself later. */
async function tell(method: string, params: object): Promise<void> {
  await ask('moxel_manageAccounts', { method, params }).catch(() => undefined);
}

export const FOLLOW = 'followPayments';

/**
 * Schedules the next check: soon at first, then less and less often. The wallet stores the time, so that it survives a
 * closed app.
 */
async function scheduleFollowing(sentAt: number): Promise<void> {
  // A payment seems to come from the future if the phone's clock was set back. It is not checked more often for that.
  const age = Math.abs(Date.now() - sentAt);
  const seconds = age < 60_000 ? 2 : age < 15 * 60_000 ? 15 : age < DAY_MS ? 60 : 600;
  const events = await ask<{ id: string; request: { method: string } }[]>('moxel_getBackgroundEvents');
  for (const { id, request } of events) {
    // The event that is running now cannot be cancelled any more.
    if (request.method === FOLLOW) await ask('moxel_cancelBackgroundEvent', { id }).catch(() => undefined);
  }
  await ask('moxel_scheduleBackgroundEvent', { duration: `PT${seconds}S`, request: { method: FOLLOW } });
}

function toRecord(chain: Chain, account: ChainAccount, plan: Plan, id: string): KeyringTransaction {
  const { sends, receives = [], releases = [], fee } = plan;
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
    type: plan.type ?? (isSwap ? 'swap' : sends.length > 0 ? 'send' : receives.length > 0 ? 'receive' : 'unknown'),
    from: sends.map(own),
    to: isSwap || sends.length === 0 ? [...receives, ...releases].map(own) : sends.map(side('')),
    fees: [{ type: 'base', asset: toAmount(chain.coin, fee) }],
  };
}
