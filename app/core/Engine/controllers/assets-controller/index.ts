import { AssetsController, type AssetsControllerMessenger } from '@nembra/assets-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { PreferencesControllerActions } from '@nembra/preferences-controller';
import { setStakingContracts } from '@nembra/primitives';
import { stakingVaults } from '~/constants/earn';
import { createApiClient, fetchFromOutsideService } from '~/core/apiClient';
import { ensureMoxelsMayStart } from '~/core/Moxels';
import { buildSettings, defaultTrackedAssets } from '~/platform/build-settings';
import { selectIsAssetsUnifyStateTracesEnabled } from '~/selectors/featureFlagController/assetsUnifyState';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { trace } from '~/util/trace';
import { isVornDistribution, VORN_WALLET_BALANCE_INTERVAL_MS } from '~/util/vorn/distribution';
import { getVornWalletToken } from '~/util/vorn/wallet-tokens';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

type AssetsControllerInitMessenger = Messenger<'AssetsControllerInit', PreferencesControllerActions>;

export const assetsController: MessengerClient<
  AssetsController,
  AssetsControllerMessenger,
  AssetsControllerInitMessenger
> = {
  getMessenger: getAssetsControllerMessenger,
  getInitMessenger: getAssetsControllerInitMessenger,
  init: assetsControllerInit,
};

export function getAssetsControllerMessenger(parent: RootMessenger): AssetsControllerMessenger {
  const messenger: AssetsControllerMessenger = new Messenger({ namespace: 'AssetsController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getState',
      'AccountsController:listAccounts',
      'AccountsController:listMultichainAccounts',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'ClientController:getState',
      'EarnController:getState',
      'EarnController:refreshPooledStakes',
      'KeyringController:getState',
      'MoxelController:getRunnableMoxels',
      'MoxelController:handleRequest',
      'NetworkController:getNetworkClientById',
      'NetworkController:getState',
      'NetworkController:lookupNetwork',
      'NetworkEnablementController:getState',
      'PermissionController:getPermissions',
      'RemoteFeatureFlagController:getState',
    ],
    events: [
      'AccountsController:accountBalancesUpdated',
      'AccountsController:accountRemoved',
      'AccountTreeController:selectedAccountGroupChange',
      'AccountTreeController:stateChange',
      'ClientController:stateChange',
      'ConnectivityController:stateChange',
      'EarnController:stateChange',
      'KeyringController:lock',
      'KeyringController:unlock',
      'MoxelController:moxelInstalled',
      'NetworkController:networkAdded',
      'NetworkController:networkDidChange',
      'NetworkController:stateChange',
      'NetworkEnablementController:stateChange',
      'PermissionController:stateChange',
      'RemoteFeatureFlagController:stateChange',
      'TransactionController:transactionConfirmed',
      'TransactionController:unapprovedTransactionAdded',
    ],
  });
  return messenger;
}

export function getAssetsControllerInitMessenger(parent: RootMessenger): AssetsControllerInitMessenger {
  const messenger: AssetsControllerInitMessenger = new Messenger({ namespace: 'AssetsControllerInit', parent });
  parent.delegate({ messenger, actions: ['PreferencesController:getState'] });
  return messenger;
}

export function assetsControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
  getState,
}: InitRequest<AssetsControllerMessenger, AssetsControllerInitMessenger>) {
  setStakingContracts(stakingVaults);
  const getPreferences = () => initMessenger.call('PreferencesController:getState');
  const controller = new AssetsController({
    messenger: controllerMessenger,
    state: persistedState.AssetsController,
    apiClient: createApiClient(),
    chainRegistry: { url: buildSettings.chainListUrl, fetchFunction: fetchFromOutsideService },
    defaultTrackedAssets,
    balancePollingInterval: isVornDistribution() ? VORN_WALLET_BALANCE_INTERVAL_MS : undefined,
    allowExternalServices: () => selectBasicFunctionalityEnabled(getState()),
    ensureMoxelsMayStart,
    tokenDetectionEnabled: () => getPreferences().useTokenDetection,
    getOwnPriceUsd: (assetId) => getVornWalletToken(assetId)?.priceUsd,
    queryMultipleAccounts: () => getPreferences().isMultiAccountBalancesEnabled,
    trace(request) {
      if (selectIsAssetsUnifyStateTracesEnabled(getState())) trace(request, () => {});
    },
  });
  return { controller };
}
