import type { RootMessenger } from '@nembra/controller-host';
import type { InstanceOptions } from '@nembra/wallet';
import { accountsController } from './controllers/accounts-controller';
import { addressBookController } from './controllers/address-book-controller';
import { approvalController, getApprovalControllerInstanceOptions } from './controllers/approval-controller';
import {
  connectivityController,
  getConnectivityControllerInstanceOptions,
} from './controllers/connectivity-controller';
import { getKeyringControllerInstanceOptions, keyringController } from './controllers/keyring-controller';
import { getNetworkControllerInstanceOptions, networkController } from './controllers/network-controller';
import {
  getRemoteFeatureFlagControllerInstanceOptions,
  remoteFeatureFlagController,
} from './controllers/remote-feature-flag-controller';
import { seedlessOnboardingController } from './controllers/seedless-onboarding-controller';
import { getStorageServiceInstanceOptions, storageService } from './controllers/storage-service';
import { getTransactionControllerInstanceOptions, transactionController } from './controllers/transaction-controller';
import type { PersistedState } from './types';

/** One line for each core client, in the order in which they are built. */
export const defaultConfigurations = {
  storageService,
  approvalController,
  keyringController,
  seedlessOnboardingController,
  accountsController,
  addressBookController,
  connectivityController,
  remoteFeatureFlagController,
  networkController,
  transactionController,
};

/** Nothing can be called through the parent: options that call take a messenger of their own, with an allow-list. */
export type InstanceOptionsRequest = { parent: RootMessenger; persistedState: PersistedState };

/** What the app supplies to the core clients that take options: one line for each, by the client's name. */
export function getInstanceOptions({
  parent,
  persistedState,
}: InstanceOptionsRequest): InstanceOptions<typeof defaultConfigurations> {
  return {
    ApprovalController: getApprovalControllerInstanceOptions(),
    KeyringController: getKeyringControllerInstanceOptions(parent),
    StorageService: getStorageServiceInstanceOptions(),
    ConnectivityController: getConnectivityControllerInstanceOptions(),
    RemoteFeatureFlagController: getRemoteFeatureFlagControllerInstanceOptions({ parent, persistedState }),
    NetworkController: getNetworkControllerInstanceOptions(),
    TransactionController: getTransactionControllerInstanceOptions(parent),
  };
}
