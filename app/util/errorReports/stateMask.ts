import { AllProperties, type Mask } from './maskObject';

/**
 * The parts of the app's state that an error report may contain. Every other value is replaced by the name of its type.
 * Never add anything of a keyring, a backup, a session or a person.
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
