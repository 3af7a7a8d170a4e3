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

/** Whether the app is locked and an unlock is still being attempted. */
export const isUnlockAwaited = () => isAwaitingUnlock;

/** Runs the app lock between login and logout. */
export function* authStateMachine(services: WalletServices) {
  while (true) {
    yield take(UserActionType.LOGIN);
    const lockMachine: Task = yield fork(keepAlive, appLockStateMachine, services);
    try {
      // An unlock after a lock also dispatches a login.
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

/** Shows the lock screen after each lock, and tries to unlock once. */
function* appLockStateMachine(services: WalletServices) {
  while (true) {
    yield take(UserActionType.LOCKED_APP);
    rejectPendingApprovals();
    // Close open alerts: the next person at the phone can be someone else.
    alerts.clear();
    NavigationHolder.navigation?.navigate(RouteNames.LOCK_SCREEN);
    yield call(appStateListenerTask, services);
  }
}

/** Tries to unlock as soon as the app is in the foreground. */
function* appStateListenerTask(services: WalletServices) {
  const phases: EventChannel<AppPhase> = yield call(appStateListenerChannel);
  isAwaitingUnlock = true;
  try {
    let phase = appState.current();
    while (phase !== 'active') phase = yield take(phases);
    const isUnlocked: boolean = yield call(tryBiometricUnlock, services);
    if (isUnlocked) closeLockScreen();
  } catch (error) {
    // Close alerts behind the lock screen, or they would appear on the login screen.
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

// Remove all lock screens: screens opened meanwhile got one of their own. The login screen is below them if the
// wallet locked again right after an unlock.
function closeLockScreen(): void {
  const state = NavigationHolder.navigation?.getRootState();
  if (!state) return;
  const routes = state.routes.filter(
    ({ name }) => name !== RouteNames.LOCK_SCREEN && name !== RouteNames.ONBOARDING.LOGIN,
  );
  if (routes.length === 0) resetTo({ name: RouteNames.ONBOARDING.HOME_NAV });
  else NavigationHolder.navigation?.reset({ ...state, routes, index: routes.length - 1 });
}
