import type {
  AccountTrackerController,
  CurrencyRateController,
  MultichainAssetsController,
  MultichainAssetsRatesController,
  MultichainBalancesController,
  ShellMessenger,
  TokenBalancesController,
  TokenDetectionController,
  TokenRatesController,
  TokenSearchDiscoveryDataController,
  TokensController,
} from '@nembra/asset-shells';
import type { MessengerClient } from '../../initMessengerClients';
import {
  accountTrackerControllerInit,
  currencyRateControllerInit,
  multichainAssetsControllerInit,
  multichainAssetsRatesControllerInit,
  multichainBalancesControllerInit,
  tokenBalancesControllerInit,
  tokenDetectionControllerInit,
  tokenRatesControllerInit,
  tokenSearchDiscoveryDataControllerInit,
  tokensControllerInit,
} from './inits';
import {
  getAccountTrackerControllerMessenger,
  getCurrencyRateControllerMessenger,
  getMultichainAssetsControllerMessenger,
  getMultichainAssetsRatesControllerMessenger,
  getMultichainBalancesControllerMessenger,
  getTokenBalancesControllerInitMessenger,
  getTokenBalancesControllerMessenger,
  getTokenDetectionControllerInitMessenger,
  getTokenDetectionControllerMessenger,
  getTokenRatesControllerMessenger,
  getTokenSearchDiscoveryDataControllerMessenger,
  getTokensControllerMessenger,
  type ShellInitMessenger,
} from './messengers';

export const accountTrackerController: MessengerClient<
  AccountTrackerController,
  ShellMessenger<'AccountTrackerController'>
> = {
  getMessenger: getAccountTrackerControllerMessenger,
  init: accountTrackerControllerInit,
};

export const tokensController: MessengerClient<TokensController, ShellMessenger<'TokensController'>> = {
  getMessenger: getTokensControllerMessenger,
  init: tokensControllerInit,
};

export const tokenBalancesController: MessengerClient<
  TokenBalancesController,
  ShellMessenger<'TokenBalancesController'>,
  ShellInitMessenger
> = {
  getMessenger: getTokenBalancesControllerMessenger,
  getInitMessenger: getTokenBalancesControllerInitMessenger,
  init: tokenBalancesControllerInit,
};

export const tokenDetectionController: MessengerClient<
  TokenDetectionController,
  ShellMessenger<'TokenDetectionController'>,
  ShellInitMessenger
> = {
  getMessenger: getTokenDetectionControllerMessenger,
  getInitMessenger: getTokenDetectionControllerInitMessenger,
  init: tokenDetectionControllerInit,
};

export const tokenRatesController: MessengerClient<TokenRatesController, ShellMessenger<'TokenRatesController'>> = {
  getMessenger: getTokenRatesControllerMessenger,
  init: tokenRatesControllerInit,
};

export const tokenSearchDiscoveryDataController: MessengerClient<
  TokenSearchDiscoveryDataController,
  ShellMessenger<'TokenSearchDiscoveryDataController'>
> = {
  getMessenger: getTokenSearchDiscoveryDataControllerMessenger,
  init: tokenSearchDiscoveryDataControllerInit,
};

export const currencyRateController: MessengerClient<
  CurrencyRateController,
  ShellMessenger<'CurrencyRateController'>
> = {
  getMessenger: getCurrencyRateControllerMessenger,
  init: currencyRateControllerInit,
};

export const multichainAssetsController: MessengerClient<
  MultichainAssetsController,
  ShellMessenger<'MultichainAssetsController'>
> = {
  getMessenger: getMultichainAssetsControllerMessenger,
  init: multichainAssetsControllerInit,
};

export const multichainAssetsRatesController: MessengerClient<
  MultichainAssetsRatesController,
  ShellMessenger<'MultichainAssetsRatesController'>
> = {
  getMessenger: getMultichainAssetsRatesControllerMessenger,
  init: multichainAssetsRatesControllerInit,
};

export const multichainBalancesController: MessengerClient<
  MultichainBalancesController,
  ShellMessenger<'MultichainBalancesController'>
> = {
  getMessenger: getMultichainBalancesControllerMessenger,
  init: multichainBalancesControllerInit,
};
