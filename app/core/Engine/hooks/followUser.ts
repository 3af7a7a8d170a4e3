import { appState } from '~/platform/app-state';
import type { Engine } from '../Engine';

/**
 * Reports now and at each change whether the user can see the wallet: the app is not in the background, and the wallet
 * has not locked.
 */
export function followUser(engine: Engine, tell: (isThere: boolean) => void): void {
  const { controllerMessenger } = engine;
  let isLocked = false;
  const follow = () => tell(appState.current() !== 'background' && !isLocked);
  const onLock = () => {
    isLocked = true;
    follow();
  };
  const onUnlock = () => {
    isLocked = false;
    follow();
  };
  controllerMessenger.subscribe('KeyringController:lock', onLock);
  controllerMessenger.subscribe('KeyringController:unlock', onUnlock);
  engine.onDestroy(appState.subscribe(follow));
  // An Engine that is ending may lock its keys after the next one has started.
  engine.onDestroy(() => {
    controllerMessenger.unsubscribe('KeyringController:lock', onLock);
    controllerMessenger.unsubscribe('KeyringController:unlock', onUnlock);
  });
  follow();
}
