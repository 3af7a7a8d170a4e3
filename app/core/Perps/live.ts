import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { ConnectionManager } from './connection/ConnectionManager';
import { getPerpsAddress, getPerpsController } from './getPerpsAccount';
import { peekStreamManager, setStreamManagerInstance } from './streamManager';
import { PerpsStreamManager } from './streams/PerpsStreamManager';
import { getTerminalGlobalSnapshotUrl, isTerminalOn } from './terminalAddresses';

const mayAskOthers = () => ReduxService.hasStore && selectBasicFunctionalityEnabled(ReduxService.store.getState());

/** Manages the single connection to the exchange. */
export const PerpsConnectionManager: ConnectionManager = new ConnectionManager({
  getController: getPerpsController,
  getStreams: () => getStreamManagerInstance(),
  getContext() {
    const state = ReduxService.store.getState();
    const { isTestnet = false, activeProvider, hip3ConfigVersion = 0 } = selectPerpsControllerState(state) ?? {};
    return {
      isAllowed: selectIsUnlocked(state) && selectBasicFunctionalityEnabled(state),
      address: selectSelectedAccountGroupEvmInternalAccount(state)?.address,
      isTestnet,
      provider: activeProvider,
      hip3ConfigVersion,
      isTerminalOn: isTerminalOn(),
    };
  },
  followContext: (onChange) => ReduxService.store.subscribe(onChange),
});

/** The manager of all live perps data, created on first use. */
export function getStreamManagerInstance(): PerpsStreamManager {
  const known = peekStreamManager();
  if (known) return known;
  const streams = new PerpsStreamManager({
    ports: { getController: getPerpsController, getAddress: getPerpsAddress, connection: PerpsConnectionManager },
    getTerminalGlobalSnapshotUrl: () => (isTerminalOn() ? getTerminalGlobalSnapshotUrl() : undefined),
    isOffline: () => !mayAskOthers(),
  });
  setStreamManagerInstance(streams);
  return streams;
}
