import { appState } from '~/platform/app-state';
import type { Engine } from '../Engine';

/** Tells now, and again with each change, whether the user can see the wallet: it is in front, and has not locked. */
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
  // An Engine that ends may lock its keys after the next one has started.
  engine.onDestroy(() => {
    controllerMessenger.unsubscribe('KeyringController:lock', onLock);
    controllerMessenger.unsubscribe('KeyringController:unlock', onUnlock);
  });
  follow();
}
