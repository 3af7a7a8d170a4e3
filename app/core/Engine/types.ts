import type {
  AccountTreeController,
  AccountTreeControllerActions,
  AccountTreeControllerEvents,
} from '@nembra/account-tree-controller';
import type {
  AccountsController,
  AccountsControllerActions,
  AccountsControllerEvents,
} from '@nembra/accounts-controller';
import type {
  AddressBookController,
  AddressBookControllerActions,
  AddressBookControllerEvents,
} from '@nembra/address-book-controller';
import type {
  AnalyticsController,
  AnalyticsControllerActions,
  AnalyticsControllerEvents,
} from '@nembra/analytics-controller';
import type {
  AppMetadataController,
  AppMetadataControllerActions,
  AppMetadataControllerEvents,
} from '@nembra/app-metadata-controller';
import type {
  ApprovalController,
  ApprovalControllerActions,
  ApprovalControllerEvents,
} from '@nembra/approval-controller';
import type {
  AccountTrackerController,
  CurrencyRateController,
  MultichainAssetsController,
  MultichainAssetsRatesController,
  MultichainBalancesController,
  ShellActions,
  ShellEvents,
  TokenBalancesController,
  TokenDetectionController,
  TokenRatesController,
  TokenSearchDiscoveryDataController,
  TokensController,
} from '@nembra/asset-shells';
import type { AssetsContractController, AssetsContractControllerActions } from '@nembra/assets-contract-controller';
import type {
  AssetsController,
  AssetsControllerActions,
  AssetsControllerEvents,
  BalancePushEvents,
} from '@nembra/assets-controller';
import type { ClientController, ClientControllerActions, ClientControllerEvents } from '@nembra/client-controller';
import type {
  ConnectivityController,
  ConnectivityControllerActions,
  ConnectivityControllerEvents,
} from '@nembra/connectivity-controller';
import type { ActionConstraint, EventConstraint, Messenger } from '@nembra/controller-host';
import type { GasFeeController, GasFeeControllerActions, GasFeeControllerEvents } from '@nembra/gas-fee-controller';
import type {
  GeolocationApiService,
  GeolocationApiServiceActions,
  GeolocationController,
  GeolocationControllerActions,
  GeolocationControllerEvents,
} from '@nembra/geolocation-controller';
import type { KeyringController, KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { LoggingController, LoggingControllerActions, LoggingControllerEvents } from '@nembra/logging-controller';
import type {
  MultichainAccountService,
  MultichainAccountServiceActions,
  MultichainAccountServiceEvents,
} from '@nembra/multichain-account-service';
import type {
  MultichainNetworkController,
  MultichainNetworkControllerActions,
  MultichainNetworkControllerEvents,
} from '@nembra/multichain-network-controller';
import type {
  NetworkConnectionBannerController,
  NetworkConnectionBannerControllerActions,
  NetworkConnectionBannerControllerEvents,
} from '@nembra/network-connection-banner-controller';
import type { NetworkController, NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type {
  NetworkEnablementController,
  NetworkEnablementControllerActions,
  NetworkEnablementControllerEvents,
} from '@nembra/network-enablement-controller';
import type {
  PreferencesController,
  PreferencesControllerActions,
  PreferencesControllerEvents,
} from '@nembra/preferences-controller';
import type {
  RemoteFeatureFlagController,
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type {
  SeedlessOnboardingController,
  SeedlessOnboardingControllerActions,
  SeedlessOnboardingControllerEvents,
} from '@nembra/seedless-onboarding-controller';
import type {
  SignatureController,
  SignatureControllerActions,
  SignatureControllerEvents,
} from '@nembra/signature-controller';
import type { StorageService, StorageServiceActions } from '@nembra/storage-service';
import type {
  TransactionController,
  TransactionControllerActions,
  TransactionControllerEvents,
} from '@nembra/transaction-controller';

type Client<Instance, Actions extends ActionConstraint = never, Events extends EventConstraint = never> = {
  instance: Instance;
  actions: Actions;
  events: Events;
};
type Shell<Instance extends { name: string; state: object }> = Client<
  Instance,
  ShellActions<Instance>,
  ShellEvents<Instance>
>;

/** One line for each client of the Engine: its class, its actions and its events. */
export type EngineClients = {
  AccountsController: Client<AccountsController, AccountsControllerActions, AccountsControllerEvents>;
  AccountTreeController: Client<AccountTreeController, AccountTreeControllerActions, AccountTreeControllerEvents>;
  AddressBookController: Client<AddressBookController, AddressBookControllerActions, AddressBookControllerEvents>;
  AnalyticsController: Client<AnalyticsController, AnalyticsControllerActions, AnalyticsControllerEvents>;
  AppMetadataController: Client<AppMetadataController, AppMetadataControllerActions, AppMetadataControllerEvents>;
  ApprovalController: Client<ApprovalController, ApprovalControllerActions, ApprovalControllerEvents>;
  AssetsController: Client<AssetsController, AssetsControllerActions, AssetsControllerEvents>;
  AssetsContractController: Client<AssetsContractController, AssetsContractControllerActions>;
  AccountTrackerController: Shell<AccountTrackerController>;
  TokensController: Shell<TokensController>;
  TokenBalancesController: Shell<TokenBalancesController>;
  TokenDetectionController: Client<TokenDetectionController>;
  TokenRatesController: Shell<TokenRatesController>;
  TokenSearchDiscoveryDataController: Shell<TokenSearchDiscoveryDataController>;
  CurrencyRateController: Shell<CurrencyRateController>;
  MultichainAssetsController: Shell<MultichainAssetsController>;
  MultichainAssetsRatesController: Shell<MultichainAssetsRatesController>;
  MultichainBalancesController: Shell<MultichainBalancesController>;
  ClientController: Client<ClientController, ClientControllerActions, ClientControllerEvents>;
  GasFeeController: Client<GasFeeController, GasFeeControllerActions, GasFeeControllerEvents>;
  GeolocationApiService: Client<GeolocationApiService, GeolocationApiServiceActions>;
  GeolocationController: Client<GeolocationController, GeolocationControllerActions, GeolocationControllerEvents>;
  KeyringController: Client<KeyringController, KeyringControllerActions, KeyringControllerEvents>;
  LoggingController: Client<LoggingController, LoggingControllerActions, LoggingControllerEvents>;
  MultichainAccountService: Client<
    MultichainAccountService,
    MultichainAccountServiceActions,
    MultichainAccountServiceEvents
  >;
  ConnectivityController: Client<ConnectivityController, ConnectivityControllerActions, ConnectivityControllerEvents>;
  MultichainNetworkController: Client<
    MultichainNetworkController,
    MultichainNetworkControllerActions,
    MultichainNetworkControllerEvents
  >;
  NetworkConnectionBannerController: Client<
    NetworkConnectionBannerController,
    NetworkConnectionBannerControllerActions,
    NetworkConnectionBannerControllerEvents
  >;
  NetworkController: Client<NetworkController, NetworkControllerActions, NetworkControllerEvents>;
  NetworkEnablementController: Client<
    NetworkEnablementController,
    NetworkEnablementControllerActions,
    NetworkEnablementControllerEvents
  >;
  PreferencesController: Client<PreferencesController, PreferencesControllerActions, PreferencesControllerEvents>;
  RemoteFeatureFlagController: Client<
    RemoteFeatureFlagController,
    RemoteFeatureFlagControllerActions,
    RemoteFeatureFlagControllerEvents
  >;
  SignatureController: Client<SignatureController, SignatureControllerActions, SignatureControllerEvents>;
  StorageService: Client<StorageService, StorageServiceActions>;
  SeedlessOnboardingController: Client<
    SeedlessOnboardingController,
    SeedlessOnboardingControllerActions,
    SeedlessOnboardingControllerEvents
  >;
  TransactionController: Client<TransactionController, TransactionControllerActions, TransactionControllerEvents>;
};

export type EngineClientName = keyof EngineClients;

/** Every client by name. */
export type EngineContext = { [Name in EngineClientName]: EngineClients[Name]['instance'] };

/** The state of every client that has one. */
export type EngineState = {
  [Name in EngineClientName as EngineContext[Name] extends { state: unknown }
    ? Name
    : never]: EngineContext[Name] extends {
    state: infer State;
  }
    ? State
    : never;
};

/** What is on disk: of each controller the properties that it persists. */
export type PersistedState = { [Name in keyof EngineState]?: Partial<EngineState[Name]> };

export type EngineActions = EngineClients[EngineClientName]['actions'];
export type EngineEvents = EngineClients[EngineClientName]['events'] | BalancePushEvents;

/** The messenger that reaches every action and event. */
export type EngineMessenger = Messenger<'Root', EngineActions, EngineEvents>;

export type RunningEngine = {
  readonly context: EngineContext;
  readonly controllerMessenger: EngineMessenger;
  readonly state: EngineState;
};
