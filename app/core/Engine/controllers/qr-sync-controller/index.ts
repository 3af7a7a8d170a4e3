import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { KeyManager } from '@nembra/mobile-wallet-protocol';
import {
  QrSyncController,
  type QrSyncControllerMessenger,
  QrSyncProvisioningService,
  type QrSyncProvisioningServiceMessenger,
} from '@nembra/qr-sync-controller';
import { getFirstAddress, reportQrSyncFailure } from '~/core/QrSync';
import { buildSettings } from '~/platform/build-settings';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { flushPersistence } from '~/store/persistence';
import { hasTestOverrides } from '~/util/environment';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const qrSyncController: MessengerClient<QrSyncController, QrSyncControllerMessenger> = {
  getMessenger: getQrSyncControllerMessenger,
  init: qrSyncControllerInit,
};

export const qrSyncProvisioningService: MessengerClient<QrSyncProvisioningService, QrSyncProvisioningServiceMessenger> =
  {
    getMessenger: getQrSyncProvisioningServiceMessenger,
    init: qrSyncProvisioningServiceInit,
  };

export function getQrSyncControllerMessenger(parent: RootMessenger): QrSyncControllerMessenger {
  const messenger: QrSyncControllerMessenger = new Messenger({ namespace: 'QrSyncController', parent });
  parent.delegate({
    messenger,
    actions: ['QrSyncProvisioningService:importSecretsToVault'],
    events: ['KeyringController:lock'],
  });
  return messenger;
}

export function qrSyncControllerInit({
  controllerMessenger,
  persistedState,
  getState,
}: InitRequest<QrSyncControllerMessenger>) {
  let keyManager: KeyManager | undefined;
  const controller = new QrSyncController({
    messenger: controllerMessenger,
    state: persistedState.QrSyncController,
    // Created at the first scan, because its library is not needed earlier.
    get keyManager() {
      keyManager ??= new KeyManager();
      return keyManager;
    },
    relayUrl: buildSettings.connectRelayUrl,
    getIsOnboardingCompleted: () => selectCompletedOnboarding(getState()),
    flushState: () =>
      flushPersistence('QrSyncController').catch((error) =>
        AppLogger.error(error, 'What is known of the sync would not outlive a kill'),
      ),
    flushKeys: () => flushPersistence('KeyringController'),
    reportQrSyncFailure: (...failure) => reportQrSyncFailure(...failure),
    hasTestOverrides,
  });
  return { controller };
}

export function getQrSyncProvisioningServiceMessenger(parent: RootMessenger): QrSyncProvisioningServiceMessenger {
  const messenger: QrSyncProvisioningServiceMessenger = new Messenger({
    namespace: 'QrSyncProvisioningService',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'QrSyncController:getState',
      'QrSyncController:enrichProvisioningEntry',
      'QrSyncController:markProvisioningFailed',
      'QrSyncController:completeProvisioning',
      'MultichainAccountService:createMultichainAccountGroup',
      'MultichainAccountService:createMultichainAccountGroups',
      'MultichainAccountService:createMultichainAccountWallet',
      'MultichainAccountService:alignWallet',
      'KeyringController:getState',
      'KeyringController:importAccountWithStrategy',
      'AccountTreeController:getAccountWalletObjects',
      'AccountTreeController:syncWithUserStorage',
      'AccountTreeController:setAccountWalletName',
      'AccountTreeController:setAccountGroupNames',
      'AccountTreeController:setAccountGroupPinned',
      'AccountTreeController:setAccountGroupHidden',
      'AccountsController:getAccountByAddress',
    ],
  });
  return messenger;
}

export function qrSyncProvisioningServiceInit({
  controllerMessenger,
  getState,
}: InitRequest<QrSyncProvisioningServiceMessenger>) {
  return {
    controller: new QrSyncProvisioningService({
      messenger: controllerMessenger,
      getFirstAddress: (secret) => getFirstAddress(secret),
      // With a social backup, an imported key cannot be removed to make room for its phrase.
      mayCoverImportedKeys: () => selectSeedlessOnboardingLoginFlow(getState()),
      flush: () => flushPersistence('AccountTreeController'),
      reportQrSyncFailure: (...failure) => reportQrSyncFailure(...failure),
    }),
  };
}
