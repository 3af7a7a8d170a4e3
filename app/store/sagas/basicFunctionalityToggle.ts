import { select, take } from 'redux-saga/effects';
import { TOGGLE_BASIC_FUNCTIONALITY } from '~/actions/settings';
import { UserActionType } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** One line for each client that asks outside services by itself, and starts as if it might. */
const FOLLOWERS: ((context: EngineContext, isEnabled: boolean) => unknown)[] = [
  ({ MultichainAccountService }, isEnabled) => MultichainAccountService.setBasicFunctionality(isEnabled),
];

/** Tells them when the user switches basic functionality, and after a start with the switch off. */
export function* basicFunctionalityToggle() {
  let wasEnabled = true;
  while (true) {
    yield take([TOGGLE_BASIC_FUNCTIONALITY, UserActionType.SET_APP_SERVICES_READY]);
    const isEnabled: boolean = yield select(selectBasicFunctionalityEnabled);
    if (isEnabled === wasEnabled || !EngineHolder.isRunning) continue;
    wasEnabled = isEnabled;
    yield Promise.all(FOLLOWERS.map((tell) => tell(EngineHolder.context, isEnabled)));
  }
}
