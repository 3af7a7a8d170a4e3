import type { Action, Store, UnknownAction } from '@reduxjs/toolkit';
import type { AccountsState } from '~/reducers/accounts';
import type { AlertState } from '~/reducers/alert';
import type { AttributionState } from '~/reducers/attribution';
import type { BookmarksState } from '~/reducers/bookmarks';
import type { BridgeState } from '~/reducers/bridge';
import type { BrowserState } from '~/reducers/browser';
import type { CollectiblesState } from '~/reducers/collectibles';
import type { ConfirmationMetricsState } from '~/reducers/confirmationMetrics';
import type { CronjobSliceState } from '~/reducers/cronjobController';
import type { EngineSliceState } from '~/reducers/engine';
import type { ExperimentalSettingsState } from '~/reducers/experimentalSettings';
import type { FiatOrdersState } from '~/reducers/fiatOrders';
import type { HeadlessOrderContextsState } from '~/reducers/headlessOrderContexts';
import type { InpageProviderState } from '~/reducers/inpageProvider';
import type { LegalNoticesState } from '~/reducers/legalNotices';
import type { ModalsState } from '~/reducers/modals';
import type { NavigationState } from '~/reducers/navigation';
import type { NetworkOnboardedState } from '~/reducers/networkOnboarded';
import type { NodaraAvailabilityState } from '~/reducers/nodaraAvailability';
import type { NotificationState } from '~/reducers/notification';
import type { AccountStates } from '~/reducers/notificationsAccountsProvider';
import type { OnboardingState } from '~/reducers/onboarding';
import type { OriginThrottlingState } from '~/reducers/originThrottling';
import type { PrivacyState } from '~/reducers/privacy';
import type { PushPermissionState } from '~/reducers/pushPermission';
import type { QrKeyringScannerState } from '~/reducers/qrKeyringScanner';
import type { SDKState } from '~/reducers/sdk';
import type { SecurityState } from '~/reducers/security';
import type { SecurityAlertsState } from '~/reducers/securityAlerts';
import type { SettingsState } from '~/reducers/settings';
import type { TerminalOrderAnalyticsState } from '~/reducers/terminalOrderAnalytics';
import type { UserState } from '~/reducers/user';

/** One line for each slice. */
export type RootState = {
  accounts: AccountsState;
  alert: AlertState;
  attribution: AttributionState;
  bookmarks: BookmarksState;
  bridge: BridgeState;
  browser: BrowserState;
  collectibles: CollectiblesState;
  confirmationMetrics: ConfirmationMetricsState;
  cronjobController: CronjobSliceState;
  engine: EngineSliceState;
  experimentalSettings: ExperimentalSettingsState;
  fiatOrders: FiatOrdersState;
  headlessOrderContexts: HeadlessOrderContextsState;
  inpageProvider: InpageProviderState;
  legalNotices: LegalNoticesState;
  modals: ModalsState;
  navigation: NavigationState;
  networkOnboarded: NetworkOnboardedState;
  nodaraAvailability: NodaraAvailabilityState;
  notification: NotificationState;
  notificationsAccountsProvider: AccountStates;
  onboarding: OnboardingState;
  originThrottling: OriginThrottlingState;
  privacy: PrivacyState;
  pushPermission: PushPermissionState;
  qrKeyringScanner: QrKeyringScannerState;
  sdk: SDKState;
  security: SecurityState;
  securityAlerts: SecurityAlertsState;
  settings: SettingsState;
  terminalOrderAnalytics: TerminalOrderAnalyticsState;
  user: UserState;
};

export type Thunk<Result = void> = (dispatch: AppDispatch, getState: () => RootState) => Result;

export type AppDispatch = {
  <Dispatched extends Action>(action: Dispatched): Dispatched;
  <Result>(thunk: Thunk<Result>): Result;
};

export type AppStore = Omit<Store<RootState, UnknownAction>, 'dispatch'> & { dispatch: AppDispatch };
