import type { Hex } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { appState } from '~/platform/app-state';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { isHardwareAccount } from '~/util/address';
import type { Engine } from '../Engine';

/** The venue's sockets are open while the app is in front and may ask services, and begin anew with the network. */
export function followPredictions(engine: Engine): void {
  const { PredictController } = engine.context;
  const resumeOrders = () => {
    for (const owner of Object.keys(PredictController.state.unsettledOrders)) {
      // Nobody is to be asked for their device unawares: the next order has the venue asked as well.
      if (!isHardwareAccount(owner)) void PredictController.resumeUnsettledOrder(owner as Hex);
    }
  };
  engine.controllerMessenger.subscribe(
    'ConnectivityController:stateChange',
    (status) => {
      if (status !== 'online') return;
      PredictController.reconnect();
      resumeOrders();
    },
    ({ connectivityStatus }) => connectivityStatus,
  );
  engine.controllerMessenger.subscribe('KeyringController:unlock', resumeOrders);
  if (!ReduxService.hasStore) return;
  const { store } = ReduxService;
  const follow = () =>
    PredictController.setActive(
      appState.current() !== 'background' && selectBasicFunctionalityEnabled(store.getState()),
    );
  engine.onDestroy(appState.subscribe(follow));
  engine.onDestroy(store.subscribe(follow));
}
