import { setAccountType } from '~/actions/onboarding';
import { AccountType, ONBOARDING, OnboardingCtaIds, OnboardingMethod, PREVIOUS_SCREEN } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { oauthService } from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { appInfo } from '~/platform/app-info';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { annotateTrace, hasMetricsConsent, TraceName } from '~/util/trace';
import { resetMetricsOptInUISeen } from '../metrics/optInSeen';
import { startOnboardingCtaNavigation } from '../tracking/ctaNavigation';
import { getJourney, startJourneyStep } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';

const WAYS = {
  create: {
    accountType: AccountType.Nembra,
    ctaId: OnboardingCtaIds.CREATE_WALLET,
    traceName: TraceName.OnboardingNewSrpCreateWallet,
    routeName: 'ChoosePassword',
    event: KestlyticsEvents.WALLET_SETUP_STARTED,
  },
  import: {
    accountType: AccountType.Imported,
    ctaId: OnboardingCtaIds.IMPORT_WALLET,
    traceName: TraceName.OnboardingExistingSrpImport,
    routeName: RouteNames.ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE,
    event: KestlyticsEvents.WALLET_IMPORT_STARTED,
  },
} as const;

/** Opens one of the two ways to a wallet. Whoever takes it is asked about analytics anew at its end. */
export async function startSetup(navigation: NavigationReference, way: keyof typeof WAYS): Promise<void> {
  if (!(await isEngineReady())) return;
  const { accountType, ctaId, traceName, routeName, event } = WAYS[way];
  // A login that was begun before this way was taken belongs to no wallet.
  oauthService.resetOauthState();
  await askForAnalyticsAnew();

  annotateTrace(getJourney(), { 'onboarding.method': OnboardingMethod.Srp, account_type: accountType });
  startOnboardingCtaNavigation(ctaId);
  startJourneyStep(traceName);
  navigation.navigate(routeName, { [PREVIOUS_SCREEN]: ONBOARDING });
  ReduxService.store.dispatch(setAccountType({ accountType, onboardingVersion: appInfo.version }));
  trackOnboardingStep(event, { account_type: accountType });
}

/** The landing screen of a new phone stands before the Engine does. When that cannot start, the app says so by itself. */
export async function isEngineReady(): Promise<boolean> {
  return EngineHolder.isRunning || EngineService.start();
}

export async function askForAnalyticsAnew(): Promise<void> {
  await resetMetricsOptInUISeen();
  await switchAnalyticsOff().catch((error) => AppLogger.error(error, 'Analytics could not be switched off'));
}

// Stored for somebody who has not been asked, a refusal would drop the traces that wait for their answer.
async function switchAnalyticsOff(): Promise<void> {
  if (analytics.isEnabled()) await analytics.optOut();
  await hasMetricsConsent();
}
