import type { Hex } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { isHardwareAccount } from '~/util/address';
import type { Engine } from '../Engine';
import { followUser } from './followUser';

/**
 * Keeps the venue's sockets open while the user can see the wallet and outside services are allowed, and reconnects
 * them when the network is back.
 */
export function followPredictions(engine: Engine): void {
  const { PredictController } = engine.context;
  const resumeOrders = () => {
    for (const owner of Object.keys(PredictController.state.unsettledOrders)) {
      // Hardware accounts are skipped, because this may need a signature on the device. Their next order resumes it.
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
  let isUserThere = false;
  const follow = () => PredictController.setActive(isUserThere && selectBasicFunctionalityEnabled(store.getState()));
  followUser(engine, (isThere) => {
    isUserThere = isThere;
    follow();
  });
  engine.onDestroy(store.subscribe(follow));
}
