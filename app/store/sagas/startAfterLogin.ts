import type { Action } from '@reduxjs/toolkit';
import type { Task } from 'redux-saga';
import { call, cancel, delay, fork, select, take } from 'redux-saga/effects';
import { SET_COMPLETED_ONBOARDING } from '~/actions/onboarding';
import { UserActionType } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { UPDATE_BG_STATE_KEY } from '~/reducers/engine';
import { selectIsStellarAccountsEnabled } from '~/selectors/featureFlagController';
import { readCompletedOnboarding } from './readCompletedOnboarding';
import type { WalletServices } from './services';

/** Starts the services through which others connect, once there is an open wallet to connect to. */
export function* initializeSDKServicesSaga({ sdk }: WalletServices) {
  while (true) {
    const action: Action = yield take([UserActionType.LOGIN, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (isCompleted && EngineHolder.isUnlocked) yield sdk?.startSDKServicesInitialization();
  }
}

export function* handleMoxelsRegistry({ moxels }: WalletServices) {
  while (true) {
    const action: Action = yield take([UserActionType.LOGIN, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    if (!isCompleted) continue;
    try {
      yield moxels?.updateRegistry();
    } catch {
      // The registry that is there goes on serving; the next login tries again.
    }
  }
}

/** The Moxels that keep accounts start once the home has been drawn: nobody waits for them to see their money. */
const HOME_IS_DRAWN_MS = 1_500;

export function* bringAccountsUpToDateSaga({ moxels }: WalletServices) {
  let wasOffered = false;
  let bringing: Task | undefined;
  while (true) {
    const action: Action = yield take([UserActionType.LOGIN, SET_COMPLETED_ONBOARDING, isChangeOfFlags]);
    const isOffered: boolean = yield select(selectIsStellarAccountsEnabled);
    const isNew = isOffered && !wasOffered;
    wasOffered = isOffered;
    // On a new phone the flags come after the login, and with them a chain that was not offered until then.
    if (isChangeOfFlags(action) && !isNew) continue;
    if (bringing) yield cancel(bringing);
    bringing = yield fork(function* () {
      const isCompleted: boolean = yield call(readCompletedOnboarding, action);
      yield delay(HOME_IS_DRAWN_MS);
      if (isCompleted && EngineHolder.isUnlocked) yield moxels?.bringAccountsUpToDate();
    });
  }
}

const isChangeOfFlags = (action: Action & { payload?: { key?: string } }) =>
  action.type === UPDATE_BG_STATE_KEY && action.payload?.key === 'RemoteFeatureFlagController';
