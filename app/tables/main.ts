import { useProfileWatch } from '~/components/UI/BackupAndSync';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import {
  marketingConsentSheet,
  pna25Sheet,
  useBrazeIdentity,
  useCanonicalProfileIdTrait,
} from '~/components/UI/Consent';
import { EarnTransactionMonitor } from '~/components/UI/Kusd';
import { MoneyTransactionMonitor } from '~/components/UI/MoneyAccount';
import { multiRpcSheet } from '~/components/UI/Networks';
import { Notification } from '~/components/UI/Notification';
import {
  perpsAnnouncementSheet,
  usePerpsDepositStatus,
  usePerpsWarmUp,
  usePerpsWithdrawStatus,
} from '~/components/UI/Perps';
import { PredictToastBridge } from '~/components/UI/Predict';
import {
  CliLoginPushNudgeListener,
  PushNotificationPermissionFallback,
  pushPrePromptSheet,
} from '~/components/UI/PushNotifications';
import { QuickBuyToasts } from '~/components/UI/QuickBuy';
import { RampsBootstrap } from '~/components/UI/Ramp';
import { restoredFromBackupSheet, useSocialBackupWatch } from '~/components/UI/SocialBackup';
import { useFollowingWatch } from '~/components/UI/SocialTrading';
import { useVornWalletDiscovery } from '~/components/UI/VornProgramme';
import { VornWalletRegistrationProvider } from '~/components/UI/VornRegistration';
import { useNotificationHandler } from '~/hooks/notifications/useNotificationHandler';
import { ProtectWalletModal } from '~/screens/Onboarding';
import { useMinimumVersions } from '~/screens/UpdateNeeded';
import { type Hubs, OWN } from '~/util/tables';

export const MAIN_TABLES: Hubs['main'] = {
  providers: {
    accessRestricted: () => AccessRestrictedProvider,
    vornRegistration: () => VornWalletRegistrationProvider,
  },
  watchers: {
    connection: OWN,
    nodeAvailability: OWN,
    tokenNetworkFilter: OWN,
    networkList: OWN,
    vornTokens: () => useVornWalletDiscovery,
    minimumVersions: () => useMinimumVersions,
    profile: () => useProfileWatch,
    profileTrait: () => useCanonicalProfileIdTrait,
    marketingIdentity: () => useBrazeIdentity,
    notifications: () => useNotificationHandler,
    perps: () => usePerpsWarmUp,
    perpsDeposits: () => usePerpsDepositStatus,
    perpsWithdrawals: () => usePerpsWithdrawStatus,
    following: () => useFollowingWatch,
    socialBackup: () => useSocialBackupWatch,
  },
  overlays: {
    protectWallet: () => ProtectWalletModal,
    deprecatedNetwork: OWN,
    notification: () => Notification,
    quickBuyToasts: () => QuickBuyToasts,
    predictToasts: () => PredictToastBridge,
    ramps: () => RampsBootstrap,
    kusd: () => EarnTransactionMonitor,
    money: () => MoneyTransactionMonitor,
    pushPermission: () => PushNotificationPermissionFallback,
    pushNudge: () => CliLoginPushNudgeListener,
  },
  homeSheets: {
    restoredFromBackup: () => restoredFromBackupSheet,
    multiRpc: () => multiRpcSheet,
    privacyNotice: () => pna25Sheet,
    marketingConsent: () => marketingConsentSheet,
    perps: () => perpsAnnouncementSheet,
    pushPrePrompt: () => pushPrePromptSheet,
  },
};
