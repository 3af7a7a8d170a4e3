import { call, take } from 'redux-saga/effects';
import { NavigationActionType } from '~/actions/navigation';
import { UserActionType } from '~/actions/user';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { EngineHolder } from '~/core/Engine/holder';
import { RouteNames } from '~/navigation/routes';
import { isUnlockAwaited, rejectPendingApprovals } from './authStateMachine';
import type { WalletServices } from './services';
import { recogniseUser } from './startAppServices';
import { requestAuthOnAppStart, resetTo } from './unlock';

/**
 * Handles a new window: Android recreates it when the text size or the language changes, or after it freed the
 * memory. The screens then start again at the lock screen, and this saga continues from there.
 */
export function* followNewWindow(services: WalletServices) {
  yield take(UserActionType.SET_APP_SERVICES_READY);
  while (true) {
    yield take(NavigationActionType.ON_NAVIGATION_READY);
    // Reject open requests, because their screens are gone.
    rejectPendingApprovals();
    AppStateEventProcessor.followNewWindow();
    if (isUnlockAwaited()) continue;
    if (EngineHolder.isUnlocked) {
      yield call(recogniseUser);
      resetTo({ name: RouteNames.ONBOARDING.HOME_NAV });
    } else {
      yield call(requestAuthOnAppStart, services);
    }
  }
}
