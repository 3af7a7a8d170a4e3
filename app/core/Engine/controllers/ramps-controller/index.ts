import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  getDefaultRampsControllerState,
  RAMPS_CONTROLLER_REQUIRED_SERVICE_ACTIONS,
  RampsController,
  type RampsControllerEvents,
  type RampsControllerMessenger,
  type RampsControllerState,
} from '@nembra/ramps-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import { resetProviderToken } from '~/core/ProviderTokenVault';
import {
  handleOrderStatusChangedForMetrics,
  handleOrderStatusChangedForNotifications,
  listBoughtToken,
  refreshBalancesOfChain,
} from '~/core/Ramps';
import { reactQueryService } from '~/core/ReactQueryService';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

type InitMessenger = Messenger<
  'RampsControllerInit',
  RemoteFeatureFlagControllerActions,
  RampsControllerEvents | RemoteFeatureFlagControllerEvents
>;

export const rampsController: MessengerClient<RampsController, RampsControllerMessenger, InitMessenger> = {
  getMessenger: getRampsControllerMessenger,
  getInitMessenger: getRampsControllerInitMessenger,
  init: rampsControllerInit,
};

export function getRampsControllerMessenger(parent: RootMessenger): RampsControllerMessenger {
  const messenger: RampsControllerMessenger = new Messenger({ namespace: 'RampsController', parent });
  parent.delegate({
    messenger,
    actions: ['RemoteFeatureFlagController:getState', ...RAMPS_CONTROLLER_REQUIRED_SERVICE_ACTIONS],
  });
  return messenger;
}

export function getRampsControllerInitMessenger(parent: RootMessenger): InitMessenger {
  const messenger: InitMessenger = new Messenger({ namespace: 'RampsControllerInit', parent });
  parent.delegate({
    messenger,
    actions: ['RemoteFeatureFlagController:getState'],
    events: ['RampsController:orderStatusChanged', 'RemoteFeatureFlagController:stateChange'],
  });
  return messenger;
}

export function rampsControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<RampsControllerMessenger, InitMessenger>) {
  const controller = new RampsController({
    messenger: controllerMessenger,
    state: persistedState.RampsController ?? getDefaultRampsControllerState(),
    forgetProviderToken: () => resetProviderToken(),
  });
  // The toast comes first, so that a failing report cannot suppress it.
  initMessenger.subscribe('RampsController:orderStatusChanged', (change) =>
    handleOrderStatusChangedForNotifications(change),
  );
  initMessenger.subscribe('RampsController:orderStatusChanged', (change) => handleOrderStatusChangedForMetrics(change));
  initMessenger.subscribe('RampsController:orderStatusChanged', ({ order }) => {
    if (order.status !== 'COMPLETED') return;
    void listBoughtToken(order).finally(() => refreshBalancesOfChain(order.network?.chainId));
  });
  // Cached answers for one region and its currency are wrong for another.
  controllerMessenger.subscribe(
    'RampsController:stateChange',
    () => reactQueryService.queryClient.removeQueries({ queryKey: ['ramps'] }),
    selectRegionCode,
  );
  // This fails without a connection, and is repeated when the connection is back.
  controller.init().catch(() => undefined);
  return { controller };
}

const selectRegionCode = ({ userRegion }: RampsControllerState) => userRegion?.regionCode;
