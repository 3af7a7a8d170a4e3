import type { Reducer } from '@reduxjs/toolkit';
import { accountReducer } from '~/reducers/accounts';
import { alertReducer } from '~/reducers/alert';
import { attributionReducer } from '~/reducers/attribution';
import { bannersReducer } from '~/reducers/banners';
import { bookmarksReducer } from '~/reducers/bookmarks';
import { bridgeReducer } from '~/reducers/bridge';
import { browserReducer } from '~/reducers/browser';
import { cardReducer } from '~/reducers/card';
import { collectiblesReducer } from '~/reducers/collectibles';
import { confirmationMetricsReducer } from '~/reducers/confirmationMetrics';
import { cronjobControllerReducer } from '~/reducers/cronjobController';
import { engineReducer } from '~/reducers/engine';
import { experimentalSettingsReducer } from '~/reducers/experimentalSettings';
import { fiatOrdersReducer } from '~/reducers/fiatOrders';
import { headlessOrderContextsReducer } from '~/reducers/headlessOrderContexts';
import { inpageProviderReducer } from '~/reducers/inpageProvider';
import { legalNoticesReducer } from '~/reducers/legalNotices';
import { modalsReducer } from '~/reducers/modals';
import { navigationReducer } from '~/reducers/navigation';
import { networkOnboardReducer } from '~/reducers/networkOnboarded';
import { nodaraAvailabilityReducer } from '~/reducers/nodaraAvailability';
import { notificationReducer } from '~/reducers/notification';
import { notificationsAccountsProviderReducer } from '~/reducers/notificationsAccountsProvider';
import { onboardingReducer } from '~/reducers/onboarding';
import { originThrottlingReducer } from '~/reducers/originThrottling';
import { privacyReducer } from '~/reducers/privacy';
import { pushPermissionReducer } from '~/reducers/pushPermission';
import { qrKeyringScannerReducer } from '~/reducers/qrKeyringScanner';
import { rewardsReducer, TRANSIENT_REWARDS_FIELDS } from '~/reducers/rewards';
import { sdkReducer } from '~/reducers/sdk';
import { securityReducer } from '~/reducers/security';
import { securityAlertsReducer } from '~/reducers/securityAlerts';
import { settingsReducer } from '~/reducers/settings';
import { terminalOrderAnalyticsReducer } from '~/reducers/terminalOrderAnalytics';
import { userReducer } from '~/reducers/user';
import type { RootState } from './types';

type Slice<State> = {
  reducer: Reducer<State>;
  /** Whether the slice is stored: completely, or without the named fields. */
  persist?: true | { except: (keyof State)[] };
};

/** All slices of the store. No slice may contain a secret. */
export const SLICES: { [Name in keyof RootState]: Slice<RootState[Name]> } = {
  accounts: { reducer: accountReducer },
  alert: { reducer: alertReducer },
  attribution: { reducer: attributionReducer, persist: true },
  banners: { reducer: bannersReducer, persist: true },
  bookmarks: { reducer: bookmarksReducer, persist: true },
  bridge: { reducer: bridgeReducer },
  browser: { reducer: browserReducer, persist: { except: ['isFullscreen'] } },
  // The id of a card application is in secure storage instead.
  card: {
    reducer: cardReducer,
    persist: { except: ['onboardingId', 'contactVerificationId', 'onboardingCountry', 'pendingMoneyAccountCardLink'] },
  },
  collectibles: { reducer: collectiblesReducer, persist: { except: ['isNftFetchingProgress'] } },
  confirmationMetrics: { reducer: confirmationMetricsReducer },
  cronjobController: { reducer: cronjobControllerReducer, persist: true },
  // Not stored here: each controller has its own file.
  engine: { reducer: engineReducer },
  experimentalSettings: { reducer: experimentalSettingsReducer, persist: true },
  // Sign-in URLs of providers can contain tokens.
  fiatOrders: { reducer: fiatOrdersReducer, persist: { except: ['authenticationUrls', 'networks'] } },
  headlessOrderContexts: { reducer: headlessOrderContextsReducer, persist: true },
  inpageProvider: { reducer: inpageProviderReducer },
  legalNotices: { reducer: legalNoticesReducer, persist: true },
  modals: { reducer: modalsReducer },
  navigation: { reducer: navigationReducer },
  // URLs of endpoints can contain keys.
  networkOnboarded: { reducer: networkOnboardReducer, persist: { except: ['networkState', 'switchedNetwork'] } },
  nodaraAvailability: { reducer: nodaraAvailabilityReducer },
  notification: { reducer: notificationReducer },
  notificationsAccountsProvider: { reducer: notificationsAccountsProviderReducer },
  onboarding: { reducer: onboardingReducer, persist: true },
  originThrottling: { reducer: originThrottlingReducer },
  privacy: { reducer: privacyReducer, persist: true },
  pushPermission: { reducer: pushPermissionReducer, persist: true },
  qrKeyringScanner: { reducer: qrKeyringScannerReducer },
  rewards: { reducer: rewardsReducer, persist: { except: TRANSIENT_REWARDS_FIELDS } },
  sdk: { reducer: sdkReducer, persist: true },
  security: { reducer: securityReducer, persist: true },
  securityAlerts: { reducer: securityAlertsReducer },
  settings: { reducer: settingsReducer, persist: { except: ['areUnread'] } },
  terminalOrderAnalytics: { reducer: terminalOrderAnalyticsReducer, persist: true },
  user: {
    reducer: userReducer,
    persist: { except: ['userLoggedIn', 'appServicesReady', 'startupFailure', 'protectWalletModalVisible'] },
  },
};

export type SliceName = keyof typeof SLICES;
export const SLICE_NAMES = Object.keys(SLICES) as SliceName[];
export const PERSISTED_SLICE_NAMES = SLICE_NAMES.filter((name) => SLICES[name].persist);
