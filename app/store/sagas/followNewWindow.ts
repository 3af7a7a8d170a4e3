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
 * Android draws the app anew when the size of text or the language changes, or after it has taken the window's memory.
 * The screens then begin again at the lock screen, where nothing else would lead on.
 */
export function* followNewWindow(services: WalletServices) {
  yield take(UserActionType.SET_APP_SERVICES_READY);
  while (true) {
    yield take(NavigationActionType.ON_NAVIGATION_READY);
    // Their screens went with the old window.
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
