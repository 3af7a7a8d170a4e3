import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';
import type { Action } from '@reduxjs/toolkit';
import { select, take } from 'redux-saga/effects';
import { TOGGLE_BASIC_FUNCTIONALITY } from '~/actions/settings';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { INIT_BG_STATE_KEY } from '~/reducers/engine';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';

type Follower = (context: EngineContext, isEnabled: boolean) => unknown;

/** One entry for each client that makes outside requests by itself. */
const FOLLOWERS: Follower[] = [
  ({ AssetsController }) => AssetsController.restartTracking(),
  ({ RewardsController }) => RewardsController.handleAuthenticationTrigger('Basic functionality switched'),
  ({ GeolocationController }, isEnabled) =>
    isEnabled && GeolocationController.state.location === UNKNOWN_LOCATION && GeolocationController.getGeolocation(),
  async ({ MultichainAccountService }, isEnabled) => {
    await MultichainAccountService.setBasicFunctionality(isEnabled);
    if (isEnabled) await bringMoxelAccountsUpToDate();
  },
];

/** Informs these clients when the user switches basic functionality, and after the start if it is off. */
export function* basicFunctionalityToggle() {
  while (true) {
    const { type }: Action = yield take([TOGGLE_BASIC_FUNCTIONALITY, INIT_BG_STATE_KEY]);
    const isEnabled: boolean = yield select(selectBasicFunctionalityEnabled);
    const isAsBuilt = type === INIT_BG_STATE_KEY && isEnabled;
    if (isAsBuilt || !EngineHolder.isRunning) continue;
    // Not awaited, so that the next switch isn't missed.
    for (const follower of FOLLOWERS) void tell(follower, isEnabled);
  }
}

async function tell(follower: Follower, isEnabled: boolean): Promise<void> {
  try {
    await follower(EngineHolder.context, isEnabled);
  } catch (error) {
    AppLogger.error(error, 'A client did not follow the switch of basic functionality');
  }
}
