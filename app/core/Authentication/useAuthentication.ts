import { Authentication } from './instance';

const operations = {
  unlockWallet: Authentication.unlockWallet.bind(Authentication),
  lockApp: Authentication.lockApp.bind(Authentication),
  reauthenticate: Authentication.reauthenticate.bind(Authentication),
  revealSRP: Authentication.revealSRP.bind(Authentication),
  revealPrivateKey: Authentication.revealPrivateKey.bind(Authentication),
  getAuthType: Authentication.getType.bind(Authentication),
  componentAuthenticationType: Authentication.componentAuthenticationType.bind(Authentication),
  updateAuthPreference: Authentication.updateAuthPreference.bind(Authentication),
  getAuthCapabilities: Authentication.getAuthCapabilities.bind(Authentication),
  updateOsAuthEnabled: Authentication.updateOsAuthEnabled.bind(Authentication),
  requestBiometricsAccessControlForIOS: Authentication.requestBiometricsAccessControlForIOS.bind(Authentication),
  checkIsSeedlessPasswordOutdated: Authentication.checkIsSeedlessPasswordOutdated.bind(Authentication),
};

/** Returns the operations that screens need, always as one stable object. */
export function useAuthentication() {
  return operations;
}
