import { wait } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';

const POLL_MS = 100;
const LOGIN_ROUTES = [RouteNames.LOCK_SCREEN, RouteNames.ONBOARDING.LOGIN, RouteNames.ONBOARDING.REHYDRATE];

/** Resolves once the store has the state of the networks. */
export const whenStoreReady = () =>
  until(() => {
    const { dispatch, getState } = ReduxService.store;
    return Boolean(dispatch) && getState().engine.backgroundState.NetworkController !== undefined;
  });

/**
 * Resolves once the Engine runs, without a time limit. `whenEngineReady` of `~/util/analytics` gives up after half a
 * minute.
 */
export const whenEngineRuns = () => until(() => EngineHolder.isRunning);

export const whenOnboardingComplete = () => until(() => selectCompletedOnboarding(ReduxService.store.getState()));

/** A screen that opens above the login would be closed with it when the wallet's own screens appear. */
export const whenLoginClosed = () => until(() => !isRouteOpen(...LOGIN_ROUTES));

async function until(isReady: () => boolean): Promise<void> {
  while (!holds(isReady)) await wait(POLL_MS);
}

function holds(isReady: () => boolean): boolean {
  try {
    return isReady();
  } catch {
    return false;
  }
}
