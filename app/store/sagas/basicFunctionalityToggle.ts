import type { Action } from '@reduxjs/toolkit';
import { select, take } from 'redux-saga/effects';
import { TOGGLE_BASIC_FUNCTIONALITY } from '~/actions/settings';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { INIT_BG_STATE_KEY } from '~/reducers/engine';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** One line for each client that asks outside services by itself, and starts as if it might. */
const FOLLOWERS: ((context: EngineContext, isEnabled: boolean) => unknown)[] = [
  ({ AssetsController }) => AssetsController.restartTracking(),
  ({ MultichainAccountService }, isEnabled) => MultichainAccountService.setBasicFunctionality(isEnabled),
];

/** Tells them when the user switches basic functionality, and tells each new Engine when it is off. */
export function* basicFunctionalityToggle() {
  while (true) {
    const { type }: Action = yield take([TOGGLE_BASIC_FUNCTIONALITY, INIT_BG_STATE_KEY]);
    const isEnabled: boolean = yield select(selectBasicFunctionalityEnabled);
    const isAsBuilt = type === INIT_BG_STATE_KEY && isEnabled;
    if (isAsBuilt || !EngineHolder.isRunning) continue;
    yield Promise.all(FOLLOWERS.map((tell) => tell(EngineHolder.context, isEnabled)));
  }
}
