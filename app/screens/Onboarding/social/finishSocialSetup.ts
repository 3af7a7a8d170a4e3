import { setPendingSocialLoginMarketingConsentBackfill } from '~/actions/onboarding';
import { setDataCollectionForMarketing } from '~/actions/security';
import { seedphraseBackedUp } from '~/actions/user';
import { type AccountType, ONBOARDING_SUCCESS_FLOW } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { oauthService } from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { UserProfileProperty } from '~/util/metrics';
import { TraceName } from '~/util/trace';
import { finishSetup } from '../finishSetup';
import { endJourney } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';

type SocialSetup = { isOptedIn: boolean; accountType: AccountType; shouldShowQuestionnaire: boolean };

/** Continues after a wallet with a social login was created: no words to write down, but possibly a question. */
export function finishSocialSetup(navigation: NavigationReference, setup: SocialSetup): void {
  const { isOptedIn, accountType, shouldShowQuestionnaire } = setup;
  const { store } = ReduxService;
  endJourney(TraceName.OnboardingNewSocialCreateWallet);
  // The recovery phrase is backed up already, so no reminder is needed.
  store.dispatch(seedphraseBackedUp());
  store.dispatch(setDataCollectionForMarketing(isOptedIn));
  oauthService.updateMarketingOptInStatus(isOptedIn).catch((error) => {
    AppLogger.error(error, 'The choice about news could not be sent');
    // The next login tries again.
    store.dispatch(setPendingSocialLoginMarketingConsentBackfill(accountType));
  });
  trackOnboardingStep(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED, {
    [UserProfileProperty.HAS_MARKETING_CONSENT]: isOptedIn,
    is_metrics_opted_in: true,
    location: 'onboarding_choosePassword',
    updated_after_onboarding: false,
    account_type: accountType,
  });

  const complete = () => finishSetup(navigation, ONBOARDING_SUCCESS_FLOW.SEEDLESS_ONBOARDING, accountType);
  if (!shouldShowQuestionnaire) {
    complete();
    return;
  }
  const params = { onComplete: complete, accountType };
  // A wallet now exists, so Back must not return to the landing screen.
  navigation.reset({ routes: [{ name: RouteNames.ONBOARDING.INTEREST_QUESTIONNAIRE, params }] });
}
