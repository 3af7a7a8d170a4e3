import { accountsController } from './controllers/accounts-controller';
import { addressBookController } from './controllers/address-book-controller';
import { approvalController } from './controllers/approval-controller';
import { claimsController, claimsService } from './controllers/claims-controller';
import { connectivityController } from './controllers/connectivity-controller';
import { corvelApiService, corvelController } from './controllers/corvel-controller';
import { keyringController } from './controllers/keyring-controller';
import { networkController } from './controllers/network-controller';
import { remoteFeatureFlagController } from './controllers/remote-feature-flag-controller';
import { seedlessOnboardingController } from './controllers/seedless-onboarding-controller';
import { storageService } from './controllers/storage-service';
import { transactionController } from './controllers/transaction-controller';

/** One table entry for each core client, in the order in which they are built. */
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
  corvelApiService,
  corvelController,
  claimsService,
  claimsController,
};
