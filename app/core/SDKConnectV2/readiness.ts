import { wait } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCompletedOnboarding } from '~/selectors/onboarding';

const POLL_MS = 100;

/** Waits for a store that mirrors the networks. */
export const whenStoreReady = () =>
  until(() => {
    const { dispatch, getState } = ReduxService.store;
    return Boolean(dispatch) && getState().engine.backgroundState.NetworkController !== undefined;
  });

export const whenEngineReady = () => until(() => EngineHolder.isRunning);

export const whenOnboardingComplete = () => until(() => selectCompletedOnboarding(ReduxService.store.getState()));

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
