import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import type { ApiPlatformClient } from '@nembra/api-platform-client';
import type { AssetsControllerActions } from '@nembra/assets-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  DeFiPositionsController,
  type DeFiPositionsControllerMessenger,
  DeFiPositionsControllerV2,
  type DeFiPositionsControllerV2Messenger,
} from '@nembra/defi-positions-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import { createApiClient } from '~/core/apiClient';
import { selectDefiControllerV2Enabled } from '~/selectors/featureFlagController/defi';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AnalyticsEventBuilder } from '~/util/analytics';
import { DEFAULT_FEATURE_FLAG_VALUES, FeatureFlagNames } from '~/util/remoteFeatureFlag';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

type DeFiPositionsControllerInitMessenger = Messenger<
  'DeFiPositionsControllerInit',
  RemoteFeatureFlagControllerActions | AnalyticsControllerActions
>;
type DeFiPositionsControllerV2InitMessenger = Messenger<'DeFiPositionsControllerV2Init', AssetsControllerActions>;

export const deFiPositionsController: MessengerClient<
  DeFiPositionsController,
  DeFiPositionsControllerMessenger,
  DeFiPositionsControllerInitMessenger
> = {
  getMessenger: getDeFiPositionsControllerMessenger,
  getInitMessenger: getDeFiPositionsControllerInitMessenger,
  init: defiPositionsControllerInit,
};

export const deFiPositionsControllerV2: MessengerClient<
  DeFiPositionsControllerV2,
  DeFiPositionsControllerV2Messenger,
  DeFiPositionsControllerV2InitMessenger
> = {
  getMessenger: getDeFiPositionsControllerV2Messenger,
  getInitMessenger: getDeFiPositionsControllerV2InitMessenger,
  init: defiPositionsControllerV2Init,
};

export function getDeFiPositionsControllerMessenger(parent: RootMessenger): DeFiPositionsControllerMessenger {
  const messenger: DeFiPositionsControllerMessenger = new Messenger({ namespace: 'DeFiPositionsController', parent });
  parent.delegate({
    messenger,
    actions: ['AccountTreeController:getAccountsFromSelectedAccountGroup'],
    events: [
      'AccountTreeController:selectedAccountGroupChange',
      'KeyringController:lock',
      'TransactionController:transactionConfirmed',
    ],
  });
  return messenger;
}

export function getDeFiPositionsControllerInitMessenger(parent: RootMessenger): DeFiPositionsControllerInitMessenger {
  const messenger: DeFiPositionsControllerInitMessenger = new Messenger({
    namespace: 'DeFiPositionsControllerInit',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['RemoteFeatureFlagController:getState', 'AnalyticsController:trackEvent'],
  });
  return messenger;
}

export function getDeFiPositionsControllerV2Messenger(parent: RootMessenger): DeFiPositionsControllerV2Messenger {
  const messenger: DeFiPositionsControllerV2Messenger = new Messenger({
    namespace: 'DeFiPositionsControllerV2',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['AccountTreeController:getAccountsFromSelectedAccountGroup', 'RemoteFeatureFlagController:getState'],
  });
  return messenger;
}

export function getDeFiPositionsControllerV2InitMessenger(
  parent: RootMessenger,
): DeFiPositionsControllerV2InitMessenger {
  const messenger: DeFiPositionsControllerV2InitMessenger = new Messenger({
    namespace: 'DeFiPositionsControllerV2Init',
    parent,
  });
  parent.delegate({ messenger, actions: ['AssetsController:getState'] });
  return messenger;
}

export function defiPositionsControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
  getState,
}: InitRequest<DeFiPositionsControllerMessenger, DeFiPositionsControllerInitMessenger>) {
  const controller = new DeFiPositionsController({
    messenger: controllerMessenger,
    state: persistedState.DeFiPositionsController,
    apiClient: getApiClient(),
    isEnabled() {
      const { remoteFeatureFlags } = initMessenger.call('RemoteFeatureFlagController:getState');
      const flag = remoteFeatureFlags[FeatureFlagNames.assetsDefiPositionsEnabled];
      const isFlagOn = flag ?? DEFAULT_FEATURE_FLAG_VALUES.assetsDefiPositionsEnabled;
      const state = getState();
      return Boolean(isFlagOn) && selectBasicFunctionalityEnabled(state) && !selectDefiControllerV2Enabled(state);
    },
    trackEvent({ event, properties }) {
      try {
        const built = AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build();
        initMessenger.call('AnalyticsController:trackEvent', built);
      } catch {
        // A failed analytics event must not hold up the positions.
      }
    },
  });
  return { controller };
}

export function defiPositionsControllerV2Init({
  controllerMessenger,
  initMessenger,
  persistedState,
  getState,
}: InitRequest<DeFiPositionsControllerV2Messenger, DeFiPositionsControllerV2InitMessenger>) {
  const controller = new DeFiPositionsControllerV2({
    messenger: controllerMessenger,
    state: persistedState.DeFiPositionsControllerV2,
    apiClient: getApiClient(),
    isEnabled() {
      const state = getState();
      return [selectBasicFunctionalityEnabled, selectCompletedOnboarding, selectDefiControllerV2Enabled].every(
        (select) => select(state),
      );
    },
    getVsCurrency: () => initMessenger.call('AssetsController:getState').selectedCurrency,
  });
  return { controller };
}

let apiClient: ApiPlatformClient | undefined;

/** One client for the life of the app: it looks up the current Engine whenever it needs a token. */
function getApiClient(): ApiPlatformClient {
  apiClient ??= createApiClient();
  return apiClient;
}
