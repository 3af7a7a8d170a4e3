import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';

/** Shown when the issuer could not verify the applicant's identity. */
export function KYCFailed() {
  const navigation = useOnboardingNavigation();
  return (
    <NoticeScreen
      severity="danger"
      barTitle={strings('card.card_onboarding.bar_title')}
      title={strings('card.card_onboarding.kyc_failed.title')}
      description={strings('card.card_onboarding.kyc_failed.description')}
      onBack={navigation.goBack}
    >
      <NoticeAction
        label={strings('card.card_onboarding.kyc_failed.retry')}
        onPress={() => navigation.startAt(RouteNames.CARD.ONBOARDING.VERIFY_IDENTITY)}
      />
    </NoticeScreen>
  );
}
