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

/** Starts creating or importing a wallet. The user is asked about analytics again at the end. */
export async function startSetup(navigation: NavigationReference, way: keyof typeof WAYS): Promise<void> {
  if (!(await isEngineReady())) return;
  const { accountType, ctaId, traceName, routeName, event } = WAYS[way];
  // Discard an unfinished social login, which belongs to no wallet.
  oauthService.resetOauthState();
  await askForAnalyticsAnew();

  annotateTrace(getJourney(), { 'onboarding.method': OnboardingMethod.Srp, account_type: accountType });
  startOnboardingCtaNavigation(ctaId);
  startJourneyStep(traceName);
  navigation.navigate(routeName, { [PREVIOUS_SCREEN]: ONBOARDING });
  ReduxService.store.dispatch(setAccountType({ accountType, onboardingVersion: appInfo.version }));
  trackOnboardingStep(event, { account_type: accountType });
}

/**
 * On a new phone the landing screen appears before the Engine has started. If it cannot start, the app itself shows an
 * error.
 */
export async function isEngineReady(): Promise<boolean> {
  return EngineHolder.isRunning || EngineService.start();
}

export async function askForAnalyticsAnew(): Promise<void> {
  await resetMetricsOptInUISeen();
  await switchAnalyticsOff().catch((error) => AppLogger.error(error, 'Analytics could not be switched off'));
}

// Before the user has been asked, a stored refusal would drop the traces that wait for the answer.
async function switchAnalyticsOff(): Promise<void> {
  if (analytics.isEnabled()) await analytics.optOut();
  await hasMetricsConsent();
}
