import { type AppPhase, appState } from '~/platform/app-state';
import type { Engine } from '../Engine';

/** Tells the clients whether the app is in the foreground. */
export function followAppState(engine: Engine): void {
  const follow = (phase: AppPhase) => {
    if (phase === 'inactive') return;
    engine.controllerMessenger.call('ClientController:setUiOpen', phase === 'active');
  };
  follow(appState.current());
  engine.onDestroy(appState.subscribe(follow));
}
