import type { Action } from '@reduxjs/toolkit';
import type { Task } from 'redux-saga';
import { call, cancel, delay, fork, select, take } from 'redux-saga/effects';
import { SET_COMPLETED_ONBOARDING } from '~/actions/onboarding';
import { UserActionType } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { UPDATE_BG_STATE_KEY } from '~/reducers/engine';
import { selectIsStellarAccountsEnabled } from '~/selectors/featureFlagController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { waitForMainNavigator } from './handleDeeplinkSaga';
import { readCompletedOnboarding } from './readCompletedOnboarding';
import type { WalletServices } from './services';

const { LOCKED_APP, LOGIN, LOGOUT } = UserActionType;

/** Starts the connection services after the first unlock. */
export function* initializeSDKServicesSaga({ sdk }: WalletServices) {
  while (true) {
    const action: Action = yield take([LOGIN, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (isCompleted && EngineHolder.isUnlocked) yield sdk?.startSDKServicesInitialization();
  }
}

/** Finishes an interrupted sync with another device. */
export function* finishQrSyncSaga({ qrSync }: WalletServices) {
  while (true) {
    const action: Action = yield take(LOGIN);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (!EngineHolder.isUnlocked) continue;
    const { isImporting, provisioningStatus } = EngineHolder.state.QrSyncController;
    if (isImporting) qrSync?.tellOfCutOffImport();
    if (!isCompleted) continue;
    if (provisioningStatus === 'secrets_imported') yield qrSync?.finish('login');
  }
}

/** Continues account searches that a lock, a lost connection or the end of the app has interrupted. */
export function* finishAccountSearchesSaga({ accountSearches }: WalletServices) {
  while (true) {
    yield take(LOGIN);
    const mayAsk: boolean = yield select(selectBasicFunctionalityEnabled);
    // Not awaited: a lock interrupts the search, and this saga must see the next login.
    if (mayAsk && EngineHolder.isUnlocked) void accountSearches?.finish();
  }
}

export function* handleMoxelsRegistry({ moxels }: WalletServices) {
  while (true) {
    const action: Action = yield take([LOGIN, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (!isCompleted) continue;
    try {
      yield moxels?.updateRegistry();
    } catch {
      // Keep using the stored registry. The next login tries again.
    }
  }
}

/** How long the home is shown before Moxels start, so that they don't slow down the user's first actions. */
const HOME_AT_REST_MS = 3_000;

/** Starts Moxels, and with them the accounts on non-EVM chains, shortly after the home is shown. */
export function* startMoxelsSaga({ moxels }: WalletServices) {
  if (!moxels) return;
  moxels.hold();
  try {
    yield* followLogins(moxels);
  } finally {
    // Release Moxels when the sagas end, because nothing else would.
    moxels.release();
  }
}

function* followLogins(moxels: NonNullable<WalletServices['moxels']>) {
  let wasOffered = false;
  let starting: Task | undefined;
  while (true) {
    const action: Action = yield take([LOGIN, SET_COMPLETED_ONBOARDING, LOCKED_APP, LOGOUT, isChangeOfFlags]);
    const isOffered: boolean = yield select(selectIsStellarAccountsEnabled);
    const isNew = isOffered && !wasOffered;
    wasOffered = isOffered;
    // Restart after a change of flags only if they enable a new chain. On a new phone the flags arrive after the login.
    if (isChangeOfFlags(action) && !isNew) continue;
    if (starting) yield cancel(starting);
    if (action.type === LOCKED_APP || action.type === LOGOUT) moxels.hold();
    else starting = yield fork(startMoxels, moxels, action);
  }
}

function* startMoxels(moxels: NonNullable<WalletServices['moxels']>, action: Action) {
  const isCompleted: boolean = yield call(readCompletedOnboarding, action);
  if (!isCompleted) return;
  yield call(waitForMainNavigator);
  yield delay(HOME_AT_REST_MS);
  // If the wallet is locked again, the next login starts them.
  if (!EngineHolder.isUnlocked) return;
  moxels.release();
  yield moxels.bringAccountsUpToDate();
}

const isChangeOfFlags = (action: Action & { payload?: { key?: string } }) =>
  action.type === UPDATE_BG_STATE_KEY && action.payload?.key === 'RemoteFeatureFlagController';
