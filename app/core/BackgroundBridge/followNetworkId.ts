import { networkIdUpdated, networkIdWillUpdate } from '~/actions/inpageProvider';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { deprecatedGetNetworkId } from '~/util/networks';

const followed = new WeakSet<object>();

/** Stores the id of the selected network for the pages that still ask for it. Starts with the first dapp. */
export function followNetworkId(): void {
  const { controllerMessenger } = EngineHolder;
  if (followed.has(controllerMessenger)) return;
  followed.add(controllerMessenger);
  let count = 0;
  const forget = () => {
    count += 1;
    ReduxService.store.dispatch(networkIdWillUpdate());
  };
  const read = async () => {
    const started = count;
    try {
      const networkId = await deprecatedGetNetworkId();
      if (started === count) ReduxService.store.dispatch(networkIdUpdated(networkId));
    } catch {
      // The id stays unknown until the next switch.
    }
  };
  controllerMessenger.subscribe('NetworkController:networkWillChange', forget);
  controllerMessenger.subscribe('NetworkController:networkDidChange', read);
  void read();
}
