import type { Hex } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { isHardwareAccount } from '~/util/address';
import type { Engine } from '../Engine';
import { followUser } from './followUser';

/** The venue's sockets are open while the user can see the wallet and it may ask services, and begin anew with the network. */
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
  let isUserThere = false;
  const follow = () => PredictController.setActive(isUserThere && selectBasicFunctionalityEnabled(store.getState()));
  followUser(engine, (isThere) => {
    isUserThere = isThere;
    follow();
  });
  engine.onDestroy(store.subscribe(follow));
}
