import { AllProperties, type Mask } from './maskObject';

/**
 * What an error report may tell of the app's state. Whatever is not named here goes as the name of its type. Nothing of a
 * keyring, a backup, a session or a person may ever be named.
 */
export const stateMask: Mask = {
  engine: {
    backgroundState: {
      AppMetadataController: { [AllProperties]: true },
      ClientController: { isUiOpen: true },
      ConnectivityController: { connectivityStatus: true },
      KeyringController: { isUnlocked: true },
      PreferencesController: {
        isMultiAccountBalancesEnabled: true,
        privacyMode: true,
        securityAlertsEnabled: true,
        showTestNetworks: true,
        smartTransactionsOptInStatus: true,
        useTokenDetection: true,
        useTransactionSimulations: true,
      },
      RemoteFeatureFlagController: { cacheTimestamp: true },
    },
  },
  onboarding: { completedOnboarding: true, onboardingVersion: true },
  security: { allowLoginWithRememberMe: true, osAuthEnabled: true },
  settings: { basicFunctionalityEnabled: true, lockTime: true, primaryCurrency: true },
  user: { appTheme: true, existingUser: true, passwordSet: true, seedphraseBackedUp: true, userLoggedIn: true },
};
