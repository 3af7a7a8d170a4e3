import { isOnboardingComplete } from '~/core/Moxels';
import { ReduxService } from '~/core/redux/ReduxService';
import { type AppPhase, appState } from '~/platform/app-state';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

/** Starts Moxels at the first unlock: nothing needs them earlier, and most need the keys. */
export function followMoxels(engine: Engine): void {
  const { MoxelController, MoxelRegistryController, CronjobController, KeyringController } = engine.context;
  const follow = (phase: AppPhase) => {
    if (phase === 'inactive') return;
    const isActive = phase === 'active';
    if (!KeyringController.isUnlocked()) return;
    MoxelController.setClientActive(isActive);
    if (!isActive || !isOnboardingComplete()) return;
    CronjobController.reschedule();
    MoxelRegistryController.requestPeriodicUpdate().catch((error) =>
      AppLogger.error(error, 'The registry of Moxels could not be updated'),
    );
  };
  engine.onDestroy(appState.subscribe(follow));
  engine.controllerMessenger.subscribeOnceIf(
    'KeyringController:unlock',
    async () => {
      await MoxelController.init(false);
      CronjobController.reschedule();
      // If the wallet has locked in the background, the user is only back after the unlock.
      engine.controllerMessenger.subscribe('KeyringController:unlock', () => follow(appState.current()));
    },
    () => true,
  );
  if (!ReduxService.hasStore) return;
  const { store } = ReduxService;
  let isAllowed = selectBasicFunctionalityEnabled(store.getState());
  engine.onDestroy(
    store.subscribe(() => {
      const wasAllowed = isAllowed;
      isAllowed = selectBasicFunctionalityEnabled(store.getState());
      if (isAllowed !== wasAllowed) void MoxelController.checkPlatform();
    }),
  );
}
