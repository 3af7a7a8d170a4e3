/*
 * Sets up the two halves of the rewards feature: a data service that talks to the rewards API, and
 * a controller that holds the state and calls the service through delegated messenger actions. The
 * service creates the subscription tokens over secure storage, and the controller takes that same
 * tokens object from the service's client, so the service has to be available first. Both read the
 * persisted state of RewardsController, the service only for a saved API address. Feature switches
 * are passed as functions, so they follow the Redux state while the app runs.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  canChangeRewardsEnvUrl,
  createSubscriptionTokens,
  REWARDS_DATA_SERVICE_OPERATIONS,
  RewardsController,
  type RewardsControllerMessenger,
  RewardsDataService,
  type RewardsDataServiceMessenger,
} from '@nembra/rewards-controller';
import { signBitcoinRewardsMessage, signSolanaRewardsMessage, signTronRewardsMessage } from '~/core/Rewards';
import { locale } from '~/locales/i18n';
import { appInfo } from '~/platform/app-info';
import { buildSettings, environmentKind } from '~/platform/build-settings';
import { secureStorage } from '~/platform/secure-storage';
import {
  selectRewardsFirstPredictOnUsEnabled,
  selectVipProgramEnabled,
} from '~/selectors/featureFlagController/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const rewardsDataService: MessengerClient<RewardsDataService, RewardsDataServiceMessenger> = {
  getMessenger: getRewardsDataServiceMessenger,
  init: rewardsDataServiceInit,
};

export const rewardsController: MessengerClient<RewardsController, RewardsControllerMessenger> = {
  getMessenger: getRewardsControllerMessenger,
  init: rewardsControllerInit,
};

/**
 * Returns the address of the rewards API, which is the same for every build, and whether this build may use another
 * one.
 */
export function getDefaultRewardsApiBaseUrlForNembraEnv(environment: string): [baseUrl: string, canChange: boolean] {
  // The environment decides only the second value. The address comes from the build settings
  // whatever is passed in.
  return [buildSettings.rewardsUrl, canChangeRewardsEnvUrl(environment)];
}

export function getRewardsDataServiceMessenger(parent: RootMessenger): RewardsDataServiceMessenger {
  return new Messenger({ namespace: 'RewardsDataService', parent });
}

export function getRewardsControllerMessenger(parent: RootMessenger): RewardsControllerMessenger {
  const messenger: RewardsControllerMessenger = new Messenger({ namespace: 'RewardsController', parent });
  // The service's operations are taken from the package's own list, so an operation added there is
  // delegated without a change here. The account, keyring and other names must be kept in step by
  // hand with what the controller calls.
  parent.delegate({
    messenger,
    actions: [
      ...REWARDS_DATA_SERVICE_OPERATIONS.map((name) => `RewardsDataService:${name}` as const),
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'AccountsController:getSelectedMultichainAccount',
      'AccountsController:listMultichainAccounts',
      'GeolocationController:getGeolocation',
      'KeyringController:getState',
      'KeyringController:signPersonalMessage',
    ],
    events: [
      'AccountTreeController:selectedAccountGroupChange',
      'AccountsController:accountsRemoved',
      'ConnectivityController:stateChange',
      'KeyringController:unlock',
    ],
  });
  return messenger;
}

export function rewardsDataServiceInit({
  controllerMessenger,
  persistedState,
}: InitRequest<RewardsDataServiceMessenger>) {
  // The same environment check is given to the controller as canChangeEnvUrl, so both halves agree
  // on whether another address may be used.
  const [baseUrl, canChange] = getDefaultRewardsApiBaseUrlForNembraEnv(environmentKind);
  const controller = new RewardsDataService({
    messenger: controllerMessenger,
    baseUrl,
    appVersion: appInfo.version,
    locale,
    fetch: (...request) => fetch(...request),
    tokens: createSubscriptionTokens(secureStorage),
  });
  // The saved address belongs to the controller's state, but the service sends the requests, so it
  // is applied here before the service is handed out. On a first start there is no such state, and
  // the default address stays.
  const { rewardsEnvUrl } = persistedState.RewardsController ?? {};
  // A release that is installed over a test build uses the default address.
  if (rewardsEnvUrl && canChange) controller.setRewardsEnvUrl(rewardsEnvUrl);
  return { controller };
}

export function rewardsControllerInit({
  controllerMessenger,
  persistedState,
  getState,
  getMessengerClient,
}: InitRequest<RewardsControllerMessenger>) {
  // Passing the service's tokens object, rather than creating a second one, keeps one holder for
  // the tokens that the controller changes and the service uses.
  const controller = new RewardsController({
    messenger: controllerMessenger,
    state: persistedState.RewardsController,
    // The selectors say what is enabled while the controller asks what is disabled, so these three
    // are negated. Dropping a negation would turn the feature on exactly when it should be off.
    isDisabled: () => !selectBasicFunctionalityEnabled(getState()),
    isVipDisabled: () => !selectVipProgramEnabled(getState()),
    isFirstPredictOnUsDisabled: () => !selectRewardsFirstPredictOnUsEnabled(getState()),
    platform: {
      log: (...values) => AppLogger.log(...values),
      reportError: (error, context) => AppLogger.error(error, { tags: { feature: 'rewards', context } }),
      // This turns the callback style of whenIdle into a promise that the controller can await.
      waitForIdle: () => new Promise((resolve) => whenIdle(resolve)),
      signOnMoxel: {
        // Signing for these three chains goes through app functions, whereas personal messages are
        // signed through the delegated keyring action.
        solana: (...request) => signSolanaRewardsMessage(...request),
        bitcoin: (...request) => signBitcoinRewardsMessage(...request),
        tron: (...request) => signTronRewardsMessage(...request),
      },
    },
    tokens: getMessengerClient('RewardsDataService').tokens,
    blockedRegions: buildSettings.rewardsBlockedRegions.split(','),
    canChangeEnvUrl: canChangeRewardsEnvUrl(environmentKind),
  });
  return { controller };
}
