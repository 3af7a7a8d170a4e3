import type { ShellMessenger } from '@nembra/asset-shells';
import { type Capabilities, Messenger, type RootMessenger } from '@nembra/controller-host';
import type { EngineActions, EngineEvents } from '../../types';

type AllowList = Capabilities<EngineActions, EngineEvents>;

export type ShellInitMessenger = Messenger<string, EngineActions>;

const SELECTED_ACCOUNTS = 'AccountTreeController:getAccountsFromSelectedAccountGroup';
const HOLDINGS = ['AccountsController:getState', 'AssetsController:getState'] as const;
const FOLLOWED = ['AssetsController:stateChange', 'KeyringController:unlock'] as const;
const RATES = ['AssetsController:getState', 'NetworkController:getState'] as const;

export const getAccountTrackerControllerMessenger = shellMessenger('AccountTrackerController', {
  actions: [
    ...HOLDINGS,
    SELECTED_ACCOUNTS,
    'AssetsController:getAssets',
    'NetworkController:getNetworkClientById',
    'NetworkController:getState',
  ],
  events: FOLLOWED,
});

export const getTokensControllerMessenger = shellMessenger('TokensController', {
  actions: [
    ...HOLDINGS,
    SELECTED_ACCOUNTS,
    'AssetsController:addCustomAsset',
    'AssetsController:hideAsset',
    'NetworkController:getNetworkClientById',
  ],
  events: FOLLOWED,
});

export const getTokenBalancesControllerMessenger = shellMessenger('TokenBalancesController', {
  actions: [...HOLDINGS, SELECTED_ACCOUNTS, 'AccountsController:listAccounts', 'AssetsController:getAssets'],
  events: FOLLOWED,
});

export const getTokenBalancesControllerInitMessenger = initMessenger('TokenBalancesControllerInit', {
  actions: ['PreferencesController:getState'],
});

export const getTokenDetectionControllerMessenger = shellMessenger('TokenDetectionController', {
  actions: [SELECTED_ACCOUNTS, 'AssetsController:getAssets'],
  events: ['AssetsController:assetsDetected'],
});

export const getTokenDetectionControllerInitMessenger = initMessenger('TokenDetectionControllerInit', {
  actions: ['AnalyticsController:trackEvent', 'PreferencesController:getState'],
});

export const getTokenRatesControllerMessenger = shellMessenger('TokenRatesController', {
  actions: [...RATES, SELECTED_ACCOUNTS, 'AssetsController:getAssets'],
  events: [...FOLLOWED, 'NetworkController:stateChange'],
});

export const getCurrencyRateControllerMessenger = shellMessenger('CurrencyRateController', {
  actions: [...RATES, 'AssetsController:setSelectedCurrency'],
  events: [...FOLLOWED, 'NetworkController:stateChange'],
});

export const getTokenSearchDiscoveryDataControllerMessenger = shellMessenger('TokenSearchDiscoveryDataController', {
  actions: ['AssetsController:getState'],
});

export const getMultichainAssetsControllerMessenger = shellMessenger('MultichainAssetsController', {
  actions: [...HOLDINGS, 'AssetsController:hideAsset'],
  events: FOLLOWED,
});

export const getMultichainAssetsRatesControllerMessenger = shellMessenger('MultichainAssetsRatesController', {
  actions: ['AssetsController:getState'],
  events: FOLLOWED,
});

export const getMultichainBalancesControllerMessenger = shellMessenger('MultichainBalancesController', {
  actions: [...HOLDINGS, 'AssetsController:getAssets'],
  events: FOLLOWED,
});

function shellMessenger<Name extends string>(namespace: Name, allowList: AllowList) {
  return (parent: RootMessenger) => createMessenger(parent, namespace, allowList) as unknown as ShellMessenger<Name>;
}

function initMessenger(namespace: string, allowList: AllowList) {
  return (parent: RootMessenger) => createMessenger(parent, namespace, allowList) as unknown as ShellInitMessenger;
}

function createMessenger(parent: RootMessenger, namespace: string, allowList: AllowList) {
  const messenger = new Messenger<string, EngineActions, EngineEvents>({ namespace, parent });
  parent.delegate({ messenger, ...allowList });
  return messenger;
}
