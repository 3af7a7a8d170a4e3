import { accountTreeControllerInit, getAccountTreeControllerMessenger } from './controllers/account-tree-controller';
import { analyticsControllerInit, getAnalyticsControllerMessenger } from './controllers/analytics-controller';
import { appMetadataControllerInit, getAppMetadataControllerMessenger } from './controllers/app-metadata-controller';
import {
  accountTrackerControllerInit,
  currencyRateControllerInit,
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
  multichainAssetsControllerInit,
  multichainAssetsRatesControllerInit,
  multichainBalancesControllerInit,
  tokenBalancesControllerInit,
  tokenDetectionControllerInit,
  tokenRatesControllerInit,
  tokenSearchDiscoveryDataControllerInit,
  tokensControllerInit,
} from './controllers/asset-shells';
import {
  assetsContractControllerInit,
  getAssetsContractControllerMessenger,
} from './controllers/assets-contract-controller';
import {
  assetsControllerInit,
  getAssetsControllerInitMessenger,
  getAssetsControllerMessenger,
} from './controllers/assets-controller';
import { clientControllerInit, getClientControllerMessenger } from './controllers/client-controller';
import { gasFeeControllerInit, getGasFeeControllerMessenger } from './controllers/gas-fee-controller';
import { geolocationApiServiceInit, getGeolocationApiServiceMessenger } from './controllers/geolocation-api-service';
import { geolocationControllerInit, getGeolocationControllerMessenger } from './controllers/geolocation-controller';
import { getLoggingControllerMessenger, loggingControllerInit } from './controllers/logging-controller';
import {
  getMultichainAccountServiceMessenger,
  multichainAccountServiceInit,
} from './controllers/multichain-account-service';
import {
  getMultichainNetworkControllerMessenger,
  multichainNetworkControllerInit,
} from './controllers/multichain-network-controller';
import {
  getNetworkConnectionBannerControllerMessenger,
  networkConnectionBannerControllerInit,
} from './controllers/network-connection-banner-controller';
import {
  getNetworkEnablementControllerMessenger,
  networkEnablementControllerInit,
} from './controllers/network-enablement-controller';
import { getPreferencesControllerMessenger, preferencesControllerInit } from './controllers/preferences-controller';
import { getSignatureControllerMessenger, SignatureControllerInit } from './controllers/signature-controller';
import type { AnyMessengerClient, MessengerClient } from './initMessengerClients';

/**
 * One line for each client that the app sets up, in the order in which they are built. A client stands below every other
 * that it asks for, or calls, while it is built:
 *
 * - preferences before signatures
 * - account tree, network enablement and client before assets; assets before the per-purpose views of it
 * - NFTs before NFT detection
 * - multichain networks before network enablement
 * - geolocation API service before geolocation
 * - back-end WebSocket before the services that stream over it
 *
 * The core clients of `walletClients.ts` are all there before the first of these.
 */
export const MESSENGER_CLIENTS: Record<string, AnyMessengerClient> = {
  AnalyticsController: client({ getMessenger: getAnalyticsControllerMessenger, init: analyticsControllerInit }),
  LoggingController: client({ getMessenger: getLoggingControllerMessenger, init: loggingControllerInit }),
  AppMetadataController: client({ getMessenger: getAppMetadataControllerMessenger, init: appMetadataControllerInit }),
  GeolocationApiService: client({ getMessenger: getGeolocationApiServiceMessenger, init: geolocationApiServiceInit }),
  GeolocationController: client({ getMessenger: getGeolocationControllerMessenger, init: geolocationControllerInit }),
  PreferencesController: client({ getMessenger: getPreferencesControllerMessenger, init: preferencesControllerInit }),
  SignatureController: client({ getMessenger: getSignatureControllerMessenger, init: SignatureControllerInit }),
  AccountTreeController: client({ getMessenger: getAccountTreeControllerMessenger, init: accountTreeControllerInit }),
  MultichainAccountService: client({
    getMessenger: getMultichainAccountServiceMessenger,
    init: multichainAccountServiceInit,
  }),
  MultichainNetworkController: client({
    getMessenger: getMultichainNetworkControllerMessenger,
    init: multichainNetworkControllerInit,
  }),
  NetworkEnablementController: client({
    getMessenger: getNetworkEnablementControllerMessenger,
    init: networkEnablementControllerInit,
  }),
  NetworkConnectionBannerController: client({
    getMessenger: getNetworkConnectionBannerControllerMessenger,
    init: networkConnectionBannerControllerInit,
  }),
  GasFeeController: client({ getMessenger: getGasFeeControllerMessenger, init: gasFeeControllerInit }),
  ClientController: client({ getMessenger: getClientControllerMessenger, init: clientControllerInit }),
  AssetsController: client({
    getMessenger: getAssetsControllerMessenger,
    getInitMessenger: getAssetsControllerInitMessenger,
    init: assetsControllerInit,
  }),
  AssetsContractController: client({
    getMessenger: getAssetsContractControllerMessenger,
    init: assetsContractControllerInit,
  }),
  AccountTrackerController: client({
    getMessenger: getAccountTrackerControllerMessenger,
    init: accountTrackerControllerInit,
  }),
  TokensController: client({ getMessenger: getTokensControllerMessenger, init: tokensControllerInit }),
  TokenBalancesController: client({
    getMessenger: getTokenBalancesControllerMessenger,
    getInitMessenger: getTokenBalancesControllerInitMessenger,
    init: tokenBalancesControllerInit,
  }),
  TokenDetectionController: client({
    getMessenger: getTokenDetectionControllerMessenger,
    getInitMessenger: getTokenDetectionControllerInitMessenger,
    init: tokenDetectionControllerInit,
  }),
  TokenRatesController: client({ getMessenger: getTokenRatesControllerMessenger, init: tokenRatesControllerInit }),
  TokenSearchDiscoveryDataController: client({
    getMessenger: getTokenSearchDiscoveryDataControllerMessenger,
    init: tokenSearchDiscoveryDataControllerInit,
  }),
  CurrencyRateController: client({
    getMessenger: getCurrencyRateControllerMessenger,
    init: currencyRateControllerInit,
  }),
  MultichainAssetsController: client({
    getMessenger: getMultichainAssetsControllerMessenger,
    init: multichainAssetsControllerInit,
  }),
  MultichainAssetsRatesController: client({
    getMessenger: getMultichainAssetsRatesControllerMessenger,
    init: multichainAssetsRatesControllerInit,
  }),
  MultichainBalancesController: client({
    getMessenger: getMultichainBalancesControllerMessenger,
    init: multichainBalancesControllerInit,
  }),
};

/** Checks that the init function takes the messengers that are made for it. */
function client<ClientMessenger, InitMessenger = undefined>(
  setUp: MessengerClient<ClientMessenger, InitMessenger>,
): AnyMessengerClient {
  return setUp;
}
