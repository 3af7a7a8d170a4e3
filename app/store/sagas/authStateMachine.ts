import { requestClearedError, toErrorMessage } from '@nembra/primitives';
import type { Action } from '@reduxjs/toolkit';
import { type EventChannel, eventChannel, type Task } from 'redux-saga';
import { call, cancel, fork, take } from 'redux-saga/effects';
import { UserActionType } from '~/actions/user';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { AppLockManager } from '~/core/AppLockManager';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { type AppPhase, appState } from '~/platform/app-state';
import { alerts } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { keepAlive } from './keepAlive';
import type { WalletServices } from './services';
import { resetTo, tryBiometricUnlock } from './unlock';

let isAwaitingUnlock = false;

/** From a lock until the attempt that answers it has ended. */
export const isUnlockAwaited = () => isAwaitingUnlock;

/** Watches over the lock from login to logout. */
export function* authStateMachine(services: WalletServices) {
  while (true) {
    yield take(UserActionType.LOGIN);
    const lockMachine: Task = yield fork(keepAlive, appLockStateMachine, services);
    try {
      // Each unlock after a lock is a login too.
      let action: Action;
      do {
        AppLockManager.startListening();
        action = yield take([UserActionType.LOGIN, UserActionType.LOGOUT]);
      } while (action.type === UserActionType.LOGIN);
    } finally {
      AppLockManager.stopListening();
      yield cancel(lockMachine);
    }
  }
}

/** Answers each lock with the lock screen and one attempt to unlock. */
function* appLockStateMachine(services: WalletServices) {
  while (true) {
    yield take(UserActionType.LOCKED_APP);
    rejectPendingApprovals();
    // Whoever comes back to a question may not be who was asked.
    alerts.clear();
    NavigationHolder.navigation?.navigate(RouteNames.LOCK_SCREEN);
    yield call(appStateListenerTask, services);
  }
}

/** Tries to unlock as soon as the app is in front, which it may already be. */
function* appStateListenerTask(services: WalletServices) {
  const phases: EventChannel<AppPhase> = yield call(appStateListenerChannel);
  isAwaitingUnlock = true;
  try {
    let phase = appState.current();
    while (phase !== 'active') phase = yield take(phases);
    const isUnlocked: boolean = yield call(tryBiometricUnlock, services);
    if (isUnlocked) closeLockScreen();
  } catch (error) {
    // What has waited behind the lock screen would show on the login screen.
    alerts.clear();
    resetTo({ name: RouteNames.ONBOARDING.LOGIN });
    trackErrorAsAnalytics('Lockscreen: Authentication failed', toErrorMessage(error));
  } finally {
    isAwaitingUnlock = false;
    phases.close();
  }
}

function appStateListenerChannel(): EventChannel<AppPhase> {
  return eventChannel((emit) => appState.subscribe(emit));
}

export function rejectPendingApprovals(): void {
  try {
    EngineHolder.context.ApprovalController?.clearRequests(requestClearedError());
  } catch (error) {
    AppLogger.error(error, 'Failed to reject pending approvals on app lock');
  }
}

// What has opened meanwhile got a lock screen of its own, so there may be several, anywhere. The login screen lies
// under them when the wallet locked again at the moment it opened.
function closeLockScreen(): void {
  const state = NavigationHolder.navigation?.getRootState();
  if (!state) return;
  const routes = state.routes.filter(
    ({ name }) => name !== RouteNames.LOCK_SCREEN && name !== RouteNames.ONBOARDING.LOGIN,
  );
  if (routes.length === 0) resetTo({ name: RouteNames.ONBOARDING.HOME_NAV });
  else NavigationHolder.navigation?.reset({ ...state, routes, index: routes.length - 1 });
}
