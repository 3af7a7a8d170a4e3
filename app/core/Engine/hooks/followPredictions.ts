import { ReduxService } from '~/core/redux/ReduxService';
import { appState } from '~/platform/app-state';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { Engine } from '../Engine';

/** The venue's sockets are open while the app is in front and may ask services, and begin anew with the network. */
export function followPredictions(engine: Engine): void {
  const { PredictController } = engine.context;
  engine.controllerMessenger.subscribe(
    'ConnectivityController:stateChange',
    (status) => status === 'online' && PredictController.reconnect(),
    ({ connectivityStatus }) => connectivityStatus,
  );
  if (!ReduxService.hasStore) return;
  const { store } = ReduxService;
  const follow = () =>
    PredictController.setActive(
      appState.current() !== 'background' && selectBasicFunctionalityEnabled(store.getState()),
    );
  engine.onDestroy(appState.subscribe(follow));
  engine.onDestroy(store.subscribe(follow));
}
