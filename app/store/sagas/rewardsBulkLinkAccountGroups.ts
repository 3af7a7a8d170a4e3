import type { InternalAccount } from '@nembra/primitives';
import type { Action } from '@reduxjs/toolkit';
import { call, put, race, take } from 'redux-saga/effects';
import { UserActionType } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import {
  BULK_LINK_CANCEL,
  BULK_LINK_RESUME,
  BULK_LINK_START,
  bulkLinkAccountResult,
  bulkLinkCounted,
  bulkLinkEnded,
  bulkLinkResumed,
  bulkLinkStarted,
} from '~/reducers/rewards';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';

/** After this many accounts, the newly linked ones are announced. */
const BATCH_INTERVAL = 20;
/** The number of linked accounts after which the saga yields, so that the screen stays responsive. */
const YIELD_INTERVAL = 5;
const MOST_ADDRESSES = 500;

type LinkPass = { linkResultsByAddress: Record<string, boolean>; subscriptionChanged: boolean };

/** Links the accounts of all groups to the rewards subscription on request. */
export function* rewardsBulkLinkSaga() {
  yield call(watchBulkLink);
}

/** Allows one run at a time. A cancelled run, or one interrupted by a lock, can be resumed. */
export function* watchBulkLink() {
  while (true) {
    const { type }: Action = yield take([BULK_LINK_START, BULK_LINK_RESUME]);
    yield put(type === BULK_LINK_RESUME ? bulkLinkResumed() : bulkLinkStarted());
    try {
      const { outcome }: { outcome?: 'completed' | 'interrupted' } = yield race({
        outcome: call(bulkLinkWorker),
        stop: take([BULK_LINK_CANCEL, UserActionType.LOCKED_APP, UserActionType.LOGOUT]),
      });
      yield put(bulkLinkEnded(outcome ?? 'interrupted'));
    } catch (error) {
      AppLogger.log('Bulk link: Failed', toMessage(error));
      yield put(bulkLinkEnded('failed'));
    } finally {
      // Announce links that were not announced yet.
      yield call(announceLinkedAccounts);
    }
  }
}

export function* bulkLinkWorker() {
  const subscriptionId: string | null = yield call(getCandidateSubscriptionId);
  if (!subscriptionId) throw new Error('There is no subscription to link accounts to');
  const accounts = listLinkableAccounts();
  const isOptedIn = new Map<string, boolean>();
  for (let start = 0; start < accounts.length; start += MOST_ADDRESSES) {
    const batch: Map<string, boolean> = yield call(
      fetchBatchOptInStatus,
      accounts.slice(start, start + MOST_ADDRESSES),
    );
    for (const [address, status] of batch) isOptedIn.set(address, status);
  }
  const remaining = accounts.filter(({ address }) => !isOptedIn.get(address));
  yield put(bulkLinkCounted(remaining.length));
  const { subscriptionChanged }: LinkPass = yield call(processAllAccounts, remaining, subscriptionId);
  return subscriptionChanged ? 'interrupted' : 'completed';
}

/** The id of the subscription; null if it can't be read. */
export function* getCandidateSubscriptionId() {
  try {
    const id: string | null = yield call(() => rewards().getCandidateSubscriptionId());
    return id;
  } catch (error) {
    AppLogger.log('Bulk link: Failed to get candidate subscription ID', toMessage(error));
    return null;
  }
}

/** Reads which accounts have already joined, by address. */
export function* fetchBatchOptInStatus(accounts: readonly InternalAccount[]) {
  const addresses = accounts.map(({ address }) => address);
  if (addresses.length === 0) return new Map<string, boolean>();
  AppLogger.log(`Bulk link: Fetching opt-in status for ${addresses.length} addresses`);
  const { ois }: { ois: boolean[] } = yield call(() => rewards().getOptInStatus({ addresses }));
  const optedIn = ois.filter(Boolean).length;
  AppLogger.log(`Bulk link: Opt-in status fetched - ${optedIn} already opted in, ${ois.length - optedIn} need linking`);
  return new Map(addresses.map((address, index) => [address, ois[index] === true]));
}

export function* processAllAccounts(accounts: readonly InternalAccount[], subscriptionId: string) {
  const linkResultsByAddress: Record<string, boolean> = {};
  if (accounts.length === 0) {
    AppLogger.log('Bulk link: No accounts need linking (all already opted in)');
    return { linkResultsByAddress, subscriptionChanged: false };
  }
  for (const [index, account] of accounts.entries()) {
    const position = index + 1;
    const current: string | null = yield call(getCandidateSubscriptionId);
    if (current !== subscriptionId) {
      AppLogger.log(
        `Bulk link: Subscription ID changed during processing (was: ${subscriptionId}, now: ${current}). Aborting to prevent linking to different subscriptions.`,
      );
      return { linkResultsByAddress, subscriptionChanged: true };
    }
    const isBoundary = position === accounts.length || position % BATCH_INTERVAL === 0;
    const success: boolean = yield call(linkSingleAccount, account, isBoundary);
    linkResultsByAddress[account.address] = success;
    yield put(bulkLinkAccountResult({ success }));
    if (position % YIELD_INTERVAL === 0) yield call(waitForInteractions);
  }
  const succeeded = Object.values(linkResultsByAddress).filter(Boolean).length;
  const total = accounts.length;
  AppLogger.log(
    `Bulk link: All accounts processed - ${succeeded} succeeded, ${total - succeeded} failed out of ${total} total`,
  );
  return { linkResultsByAddress, subscriptionChanged: false };
}

export function* linkSingleAccount(account: InternalAccount, isBoundary: boolean) {
  let isHeard = true;
  const link = async () => {
    const isLinked = await rewards().linkAccountToSubscriptionCandidate(account, isBoundary);
    // Announce the link here if the run was stopped meanwhile.
    if (!isHeard) announceLinkedAccounts();
    return isLinked;
  };
  try {
    const isLinked: boolean = yield call(link);
    return isLinked;
  } catch (error) {
    AppLogger.log(`Bulk link: Failed to link account ${account.address}`, toMessage(error));
    return false;
  } finally {
    isHeard = false;
  }
}

/** The accounts that can be linked. Hardware accounts can't, and don't count as failures. */
function listLinkableAccounts(): InternalAccount[] {
  const { AccountTreeController, AccountsController } = EngineHolder.context;
  const { wallets } = AccountTreeController.state.accountTree;
  const ids = Object.values(wallets).flatMap(({ groups }) => Object.values(groups).flatMap(({ accounts }) => accounts));
  return AccountsController.getAccounts(ids).filter((account) => rewards().isOptInSupported(account));
}

function announceLinkedAccounts(): void {
  if (EngineHolder.isRunning) rewards().announceLinkedAccounts();
}

const rewards = () => EngineHolder.context.RewardsController;
const waitForInteractions = () => new Promise<void>((resolve) => whenIdle(resolve));
const toMessage = (error: unknown) => (error instanceof Error ? error.message : `${error}`);
