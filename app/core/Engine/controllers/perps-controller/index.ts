import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { PerpsController, type PerpsControllerMessenger } from '@nembra/perps-controller';
import { createMobileClientConfig, createMobileInfrastructure } from '~/core/Perps';
import { resolvePerpsFee } from '~/core/Rewards';
import { applyE2EPerpsControllerMocks } from '~/core/TestMode';
import { flushPersistence } from '~/store/persistence';
import { hasTestOverrides } from '~/util/environment';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const perpsController: MessengerClient<PerpsController, PerpsControllerMessenger> = {
  getMessenger: getPerpsControllerMessenger,
  init: perpsControllerInit,
};

export function getPerpsControllerMessenger(parent: RootMessenger): PerpsControllerMessenger {
  const messenger: PerpsControllerMessenger = new Messenger({ namespace: 'PerpsController', parent });
  parent.delegate({
    messenger,
    actions: [
      'GeolocationController:getGeolocation',
      'NetworkController:getState',
      'NetworkController:getNetworkClientById',
      'NetworkController:findNetworkClientIdByChainId',
      'KeyringController:getState',
      'KeyringController:signTypedMessage',
      'TransactionController:addTransaction',
      'TransactionController:getState',
      'RemoteFeatureFlagController:getState',
      'AccountsController:getSelectedAccount',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'AuthenticationController:getBearerToken',
      'AuthenticatedUserStorageService:changeNotificationPreferences',
    ],
    events: [
      'RemoteFeatureFlagController:stateChange',
      'AccountsController:selectedAccountChange',
      'AccountTreeController:selectedAccountGroupChange',
      'TransactionController:transactionStatusUpdated',
    ],
  });
  return messenger;
}

export function perpsControllerInit({ controllerMessenger, persistedState }: InitRequest<PerpsControllerMessenger>) {
  const controller = new PerpsController({
    messenger: controllerMessenger,
    state: persistedState.PerpsController,
    infrastructure: createMobileInfrastructure(),
    clientConfig: createMobileClientConfig(),
    flush: () => flushPersistence('PerpsController'),
  });
  controller.setControllerDependencies({ rewardsIntegrationService: { resolveFee: () => resolvePerpsFee() } });
  if (hasTestOverrides) applyE2EPerpsControllerMocks(controller);
  return { controller };
}
