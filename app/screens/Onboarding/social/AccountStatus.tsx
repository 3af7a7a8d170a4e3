import { ButtonVariant, Screen } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { getSocialAccountType, ONBOARDING, OnboardingScreenIds, PREVIOUS_SCREEN } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import type { AuthConnection } from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { getTraceTags, TraceName } from '~/util/trace';
import { AccountStatusSelectorIDs as IDs } from '../testIds';
import { startJourneyStep } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { PROVIDERS } from './providers';

type Params = { accountName?: string; oauthLoginSuccess?: boolean; provider: AuthConnection };

const STATUSES = {
  found: {
    screenId: OnboardingScreenIds.ACCOUNT_ALREADY_EXISTS,
    traceName: TraceName.OnboardingExistingSocialLogin,
    routeName: RouteNames.ONBOARDING.ONBOARDING_OAUTH_REHYDRATE,
    event: KestlyticsEvents.WALLET_IMPORT_STARTED,
    texts: ['account_found_title', 'account_found_description', 'account_found_login'],
    ids: [
      IDs.ACCOUNT_FOUND_CONTAINER,
      IDs.ACCOUNT_FOUND_TITLE,
      IDs.ACCOUNT_FOUND_LOGIN_BUTTON,
      IDs.ACCOUNT_FOUND_DIFFERENT_METHOD_BUTTON,
    ],
  },
  notFound: {
    screenId: OnboardingScreenIds.ACCOUNT_NOT_FOUND,
    traceName: TraceName.OnboardingNewSocialCreateWallet,
    routeName: 'ChoosePassword',
    event: KestlyticsEvents.WALLET_SETUP_STARTED,
    texts: ['account_not_found_title', 'account_not_found_description', 'account_not_found_create'],
    ids: [
      IDs.ACCOUNT_NOT_FOUND_CONTAINER,
      IDs.ACCOUNT_NOT_FOUND_TITLE,
      IDs.ACCOUNT_NOT_FOUND_CREATE_BUTTON,
      IDs.ACCOUNT_NOT_FOUND_DIFFERENT_METHOD_BUTTON,
    ],
  },
} as const;

/** Shown when a user creates a new wallet with a login that already has one. */
export const AccountAlreadyExists = () => <AccountStatus status="found" />;

/** Shown when a user restores a wallet with a login that has none. */
export const AccountNotFound = () => <AccountStatus status="notFound" />;

function AccountStatus({ status }: { status: keyof typeof STATUSES }) {
  const navigation = useNavigation<NavigationReference>();
  const { accountName, provider } = useParams<Params>();
  const { screenId, traceName, routeName, event, texts, ids } = STATUSES[status];
  const [title, description, next] = texts;
  const [container, titleID, nextID, differentID] = ids;
  useNavigationPerformance({ destinationScreenId: screenId, destinationReady: true });

  function navigateNextScreen(): void {
    const tags = { ...getTraceTags(ReduxService.store.getState()), source: 'account_status_redirect' };
    startJourneyStep(traceName, tags);
    const params = { [PREVIOUS_SCREEN]: ONBOARDING, oauthLoginSuccess: true, provider };
    navigation.dispatch(StackActions.replace(routeName, params));
    trackOnboardingStep(event, { account_type: getSocialAccountType(provider, status === 'found') });
  }

  return (
    <Screen
      testID={container}
      onBack={() => navigation.goBack()}
      footer={
        <>
          <NoticeAction label={strings(`onboarding.${next}`)} onPress={navigateNextScreen} testID={nextID} />
          <NoticeAction
            label={strings('onboarding.use_different_method')}
            variant={ButtonVariant.Tertiary}
            onPress={() => navigation.goBack()}
            testID={differentID}
          />
        </>
      }
    >
      <PageTitle
        title={strings(`onboarding.${title}`)}
        description={strings(`onboarding.${description}`, { account: accountName || PROVIDERS[provider].name })}
        titleTestID={titleID}
      />
    </Screen>
  );
}
