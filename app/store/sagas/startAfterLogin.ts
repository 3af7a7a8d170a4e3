import type { Action } from '@reduxjs/toolkit';
import { call, delay, take, takeLatest } from 'redux-saga/effects';
import { SET_COMPLETED_ONBOARDING } from '~/actions/onboarding';
import { UserActionType } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { waitForMainNavigator } from './handleDeeplinkSaga';
import { readCompletedOnboarding } from './readCompletedOnboarding';
import type { WalletServices } from './services';

const { LOCKED_APP, LOGIN, LOGOUT } = UserActionType;

/** Starts the services through which others connect, once there is an open wallet to connect to. */
export function* initializeSDKServicesSaga({ sdk }: WalletServices) {
  while (true) {
    const action: Action = yield take([LOGIN, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (isCompleted && EngineHolder.isUnlocked) yield sdk?.startSDKServicesInitialization();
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
      // The registry that is there goes on serving; the next login tries again.
    }
  }
}

/** What a person looks for first is found by then, and nothing that starts is felt under their finger. */
const HOME_AT_REST_MS = 3_000;

/** Says when Moxels may start, and with them the reading of accounts on other chains: once the home has stood for a moment. */
export function* startMoxelsSaga({ moxels }: WalletServices) {
  if (!moxels) return;
  moxels.hold();
  yield takeLatest([LOGIN, SET_COMPLETED_ONBOARDING, LOCKED_APP, LOGOUT], function* (action: Action) {
    if (action.type === LOCKED_APP || action.type === LOGOUT) return moxels.hold();
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (!isCompleted) return;
    yield call(waitForMainNavigator);
    yield delay(HOME_AT_REST_MS);
    moxels.release();
    if (EngineHolder.isUnlocked) yield moxels.bringAccountsUpToDate();
  });
}
