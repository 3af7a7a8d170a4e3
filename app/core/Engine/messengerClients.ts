import { accountActivityService } from './controllers/account-activity-service';
import { accountTreeController } from './controllers/account-tree-controller';
import { aiDigestController } from './controllers/ai-digest-controller';
import { analyticsController } from './controllers/analytics-controller';
import { appMetadataController } from './controllers/app-metadata-controller';
import {
  accountTrackerController,
  currencyRateController,
  multichainAssetsController,
  multichainAssetsRatesController,
  multichainBalancesController,
  tokenBalancesController,
  tokenDetectionController,
  tokenRatesController,
  tokenSearchDiscoveryDataController,
  tokensController,
} from './controllers/asset-shells';
import { assetsContractController } from './controllers/assets-contract-controller';
import { assetsController } from './controllers/assets-controller';
import { authenticatedUserStorageService } from './controllers/authenticated-user-storage-service';
import { authenticationController } from './controllers/authentication-controller';
import { backendWebSocketService } from './controllers/backend-web-socket-service';
import { bridgeController } from './controllers/bridge-controller';
import { bridgeStatusController } from './controllers/bridge-status-controller';
import { cardController } from './controllers/card-controller';
import { clientController } from './controllers/client-controller';
import { complianceController, complianceService } from './controllers/compliance';
import { configRegistryApiService, configRegistryController } from './controllers/config-registry-controller';
import { deFiPositionsController, deFiPositionsControllerV2 } from './controllers/defi-positions-controller';
import { delegationController } from './controllers/delegation-controller';
import { earnController } from './controllers/earn-controller';
import { gasFeeController } from './controllers/gas-fee-controller';
import { geolocationApiService } from './controllers/geolocation-api-service';
import { geolocationController } from './controllers/geolocation-controller';
import { loggingController } from './controllers/logging-controller';
import {
  kravoApiService,
  moneyAccountApiDataService,
  moneyAccountBalanceService,
  moneyAccountController,
  moneyAccountUpgradeController,
} from './controllers/money-account';
import {
  cronjobController,
  executionService,
  moxelController,
  moxelRegistryController,
} from './controllers/moxel-controller';
import { moxelInterfaceController } from './controllers/moxel-interface-controller';
import {
  moxelAccountService,
  moxelInsightsController,
  multichainRoutingService,
  webSocketService,
} from './controllers/moxel-services';
import { multichainAccountService } from './controllers/multichain-account-service';
import { multichainNetworkController } from './controllers/multichain-network-controller';
import { multichainTransactionsController } from './controllers/multichain-transactions-controller';
import { networkConnectionBannerController } from './controllers/network-connection-banner-controller';
import { networkEnablementController } from './controllers/network-enablement-controller';
import { nftController, nftDetectionController } from './controllers/nft-controller';
import { notificationServicesController, notificationServicesPushController } from './controllers/notifications';
import { ohlcvService } from './controllers/ohlcv-service';
import { passkeyController } from './controllers/passkey-controller';
import { permissionController } from './controllers/permission-controller';
import { perpsController } from './controllers/perps-controller';
import { phishingController } from './controllers/phishing-controller';
import { predictController, predictMarketDataService } from './controllers/predict-controller';
import { preferencesController } from './controllers/preferences-controller';
import {
  profileMetricsController,
  profileMetricsService,
  proofOfOwnershipService,
} from './controllers/profile-metrics';
import { qrSyncController, qrSyncProvisioningService } from './controllers/qr-sync-controller';
import { rampsController } from './controllers/ramps-controller';
import { rampsService } from './controllers/ramps-controller/ramps-service';
import { transakService } from './controllers/ramps-controller/transak-service';
import { rewardsController, rewardsDataService } from './controllers/rewards-controller';
import { selectedNetworkController } from './controllers/selected-network-controller';
import { signatureController } from './controllers/signature-controller';
import { smartTransactionsController } from './controllers/smart-transactions-controller';
import { socialController, socialService } from './controllers/social-controller';
import { subjectMetadataController } from './controllers/subject-metadata-controller';
import { transactionPayController } from './controllers/transaction-pay-controller';
import { userStorageController } from './controllers/user-storage-controller';
import { vantroPermissionsController } from './controllers/vantro-permissions-controller';
import { vigiloApiService } from './controllers/vigilo-api-service';
import type { AnyMessengerClient } from './initMessengerClients';

/**
 * One table entry for each client of the app, in the order in which they are built. The entry adds the client and its
 * types to the context, to the store's mirror, to the disk and to the root messenger. A client comes after every
 * other one that it needs while it is built:
 *
 * - preferences before signatures
 * - account tree, network enablement and client before assets; assets before the per-purpose views of it
 * - NFTs before NFT detection
 * - multichain networks before network enablement
 * - geolocation API service before geolocation
 * - back-end WebSocket before the services that stream over it
 *
 * The core clients of `walletClients.ts` are all built before the first of these.
 */
export const MESSENGER_CLIENTS = {
  AnalyticsController: analyticsController,
  LoggingController: loggingController,
  ExecutionService: executionService,
  MoxelRegistryController: moxelRegistryController,
  MoxelController: moxelController,
  CronjobController: cronjobController,
  MoxelInterfaceController: moxelInterfaceController,
  WebSocketService: webSocketService,
  MultichainRoutingService: multichainRoutingService,
  MoxelAccountService: moxelAccountService,
  MoxelInsightsController: moxelInsightsController,
  AuthenticationController: authenticationController,
  UserStorageController: userStorageController,
  AuthenticatedUserStorageService: authenticatedUserStorageService,
  NotificationServicesPushController: notificationServicesPushController,
  NotificationServicesController: notificationServicesController,
  ProfileMetricsService: profileMetricsService,
  ProofOfOwnershipService: proofOfOwnershipService,
  ProfileMetricsController: profileMetricsController,
  ComplianceService: complianceService,
  ComplianceController: complianceController,
  AppMetadataController: appMetadataController,
  GeolocationApiService: geolocationApiService,
  GeolocationController: geolocationController,
  PreferencesController: preferencesController,
  PhishingController: phishingController,
  SignatureController: signatureController,
  DelegationController: delegationController,
  VantroPermissionsController: vantroPermissionsController,
  VigiloApiService: vigiloApiService,
  SmartTransactionsController: smartTransactionsController,
  PasskeyController: passkeyController,
  PermissionController: permissionController,
  SubjectMetadataController: subjectMetadataController,
  SelectedNetworkController: selectedNetworkController,
  ConfigRegistryApiService: configRegistryApiService,
  ConfigRegistryController: configRegistryController,
  AccountTreeController: accountTreeController,
  MultichainAccountService: multichainAccountService,
  QrSyncController: qrSyncController,
  QrSyncProvisioningService: qrSyncProvisioningService,
  MultichainNetworkController: multichainNetworkController,
  NetworkEnablementController: networkEnablementController,
  NetworkConnectionBannerController: networkConnectionBannerController,
  GasFeeController: gasFeeController,
  ClientController: clientController,
  BackendWebSocketService: backendWebSocketService,
  AccountActivityService: accountActivityService,
  OHLCVService: ohlcvService,
  AssetsController: assetsController,
  AssetsContractController: assetsContractController,
  NftController: nftController,
  NftDetectionController: nftDetectionController,
  DeFiPositionsController: deFiPositionsController,
  DeFiPositionsControllerV2: deFiPositionsControllerV2,
  EarnController: earnController,
  AccountTrackerController: accountTrackerController,
  TokensController: tokensController,
  TokenBalancesController: tokenBalancesController,
  TokenDetectionController: tokenDetectionController,
  TokenRatesController: tokenRatesController,
  TokenSearchDiscoveryDataController: tokenSearchDiscoveryDataController,
  CurrencyRateController: currencyRateController,
  MultichainAssetsController: multichainAssetsController,
  MultichainAssetsRatesController: multichainAssetsRatesController,
  MultichainBalancesController: multichainBalancesController,
  MultichainTransactionsController: multichainTransactionsController,
  BridgeController: bridgeController,
  BridgeStatusController: bridgeStatusController,
  PerpsController: perpsController,
  PredictController: predictController,
  PredictMarketDataService: predictMarketDataService,
  CardController: cardController,
  MoneyAccountController: moneyAccountController,
  MoneyAccountApiDataService: moneyAccountApiDataService,
  MoneyAccountBalanceService: moneyAccountBalanceService,
  KravoApiService: kravoApiService,
  MoneyAccountUpgradeController: moneyAccountUpgradeController,
  SocialService: socialService,
  SocialController: socialController,
  RewardsDataService: rewardsDataService,
  RewardsController: rewardsController,
  AiDigestController: aiDigestController,
  TransactionPayController: transactionPayController,
  RampsService: rampsService,
  TransakService: transakService,
  RampsController: rampsController,
} satisfies Record<string, AnyMessengerClient>;
