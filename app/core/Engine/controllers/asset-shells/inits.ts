import {
  AccountTrackerController,
  CurrencyRateController,
  MultichainAssetsController,
  MultichainAssetsRatesController,
  MultichainBalancesController,
  type ShellMessenger,
  TokenBalancesController,
  TokenDetectionController,
  TokenRatesController,
  TokenSearchDiscoveryDataController,
  TokensController,
} from '@nembra/asset-shells';
import { KestlyticsEvents } from '~/core/Analytics';
import { apiClient } from '~/core/apiClient';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  selectIsAssetsUnifyStateEnabled,
  selectIsControllerDeprecated,
} from '~/selectors/featureFlagController/assetsUnifyState';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getDecimalChainId, getGlobalChainId } from '~/util/networks';
import type { InitRequest } from '../../initMessengerClients';
import { buildAndTrackEvent } from '../../utils/trackEvent';
import type { ShellInitMessenger } from './messengers';

type Request<Name extends string, InitMessenger = undefined> = InitRequest<ShellMessenger<Name>, InitMessenger>;

export function accountTrackerControllerInit({ controllerMessenger: messenger }: Request<'AccountTrackerController'>) {
  return {
    controller: new AccountTrackerController({ messenger, isDeprecated: deprecationOf('AccountTrackerController') }),
  };
}

export function tokensControllerInit({ controllerMessenger: messenger }: Request<'TokensController'>) {
  return { controller: new TokensController({ messenger, isDeprecated: deprecationOf('TokensController') }) };
}

export function tokenBalancesControllerInit({
  controllerMessenger,
  initMessenger,
}: Request<'TokenBalancesController', ShellInitMessenger>) {
  const controller = new TokenBalancesController({
    messenger: controllerMessenger,
    queryMultipleAccounts: () => initMessenger.call('PreferencesController:getState').isMultiAccountBalancesEnabled,
    isDeprecated: deprecationOf('TokenBalancesController'),
  });
  return { controller };
}

export function tokenDetectionControllerInit({
  controllerMessenger,
  initMessenger,
  getMessengerClient,
  getState,
}: Request<'TokenDetectionController', ShellInitMessenger>) {
  const networkController = getMessengerClient('NetworkController');
  const controller = new TokenDetectionController({
    messenger: controllerMessenger,
    useTokenDetection: () => initMessenger.call('PreferencesController:getState').useTokenDetection,
    useExternalServices: () => selectBasicFunctionalityEnabled(getState()),
    trackKestlyticsEvent: () =>
      buildAndTrackEvent(initMessenger, KestlyticsEvents.TOKEN_DETECTED, {
        token_standard: 'ERC20',
        asset_type: 'token',
        chain_id: getDecimalChainId(getGlobalChainId(networkController)),
      }),
    isDeprecated: deprecationOf('TokenDetectionController'),
  });
  return { controller };
}

export function tokenRatesControllerInit({ controllerMessenger: messenger }: Request<'TokenRatesController'>) {
  return { controller: new TokenRatesController({ messenger, isDeprecated: deprecationOf('TokenRatesController') }) };
}

export function currencyRateControllerInit({ controllerMessenger: messenger }: Request<'CurrencyRateController'>) {
  return {
    controller: new CurrencyRateController({ messenger, isDeprecated: deprecationOf('CurrencyRateController') }),
  };
}

export function tokenSearchDiscoveryDataControllerInit({
  controllerMessenger: messenger,
}: Request<'TokenSearchDiscoveryDataController'>) {
  return { controller: new TokenSearchDiscoveryDataController({ messenger, apiClient }) };
}

export function multichainAssetsControllerInit({
  controllerMessenger: messenger,
}: Request<'MultichainAssetsController'>) {
  const isDeprecated = deprecationOf('MultichainAssetsController');
  return { controller: new MultichainAssetsController({ messenger, isDeprecated }) };
}

export function multichainAssetsRatesControllerInit({
  controllerMessenger: messenger,
}: Request<'MultichainAssetsRatesController'>) {
  const isDeprecated = deprecationOf('MultichainAssetsRatesController');
  return { controller: new MultichainAssetsRatesController({ messenger, isDeprecated }) };
}

export function multichainBalancesControllerInit({
  controllerMessenger: messenger,
}: Request<'MultichainBalancesController'>) {
  const isDeprecated = deprecationOf('MultichainBalancesController');
  return { controller: new MultichainBalancesController({ messenger, isDeprecated }) };
}

/** A shell is needed as long as the unified state is off, because payments then read the balances from the shells. */
function deprecationOf(controllerName: string): () => boolean {
  const selectIsDeprecated = selectIsControllerDeprecated(controllerName);
  return () => {
    if (!ReduxService.hasStore) return false;
    const state = ReduxService.store.getState();
    return selectIsAssetsUnifyStateEnabled(state) && selectIsDeprecated(state);
  };
}
