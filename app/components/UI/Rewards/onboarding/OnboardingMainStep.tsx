import {
  Button,
  ButtonSize,
  Icon,
  IconColor,
  IconSize,
  Screen,
  Text,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { setCandidateSubscriptionId, setOnboardingReferralCode } from '~/reducers/rewards';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { useReferralCodeCheck } from '../hooks/useReferralCodeCheck';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../parts/banners';
import { CodeField } from '../parts/CodeField';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';
import { trackRewardsButton } from '../utils/trackRewardsButton';
import { checkEligibility, type Obstacle } from './checkEligibility';
import { RewardsLegalDisclaimer } from './RewardsLegalDisclaimer';
import { useGeoRewardsMetadata } from './useGeoRewardsMetadata';

const { MODAL, WALLET } = RouteNames;

const PROMISES = [
  { icon: 'SwapVertical', text: 'rewards.onboarding.promise_points' },
  { icon: 'Gift', text: 'rewards.onboarding.promise_tiers' },
  { icon: 'People', text: 'rewards.onboarding.promise_friends' },
] as const;

/** Explains the rewards, and joins them with the accounts of the selected group. */
export function OnboardingMainStep() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const { navigate } = useNavigation<NavigationReference>();
  const isMounted = useIsMounted();
  const { fetchGeoRewardsMetadata } = useGeoRewardsMetadata();
  const isLookingUpGeo = useSelector(({ rewards }: RootState) => rewards.optinAllowedForGeoLoading);
  const linkedCode = useSelector(({ rewards }: RootState) => rewards.onboardingReferralCode);
  const isUncertain = useSelector(({ rewards }: RootState) => rewards.candidateSubscriptionId === 'error');
  const [typedCode, setTypedCode] = useState('');
  const [isJoining, setIsJoining] = useState(false);
  const [problem, setProblem] = useState<string>();
  useTrackRewardsPageView({ page_type: 'onboarding' });

  // A code from a link stays in the field until the user types another one.
  const code = linkedCode ?? typedCode;
  const check = useReferralCodeCheck(code);

  const changeCode = (text: string) => {
    if (linkedCode !== null) dispatch(setOnboardingReferralCode(null));
    setTypedCode(text);
    setProblem(undefined);
  };

  const showObstacle = (obstacle: Obstacle) => {
    const goBack = strings('rewards.onboarding.not_supported_confirm_go_back');
    const isRetry = obstacle === 'geo_check_fail';
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_BOTTOM_SHEET_MODAL,
      params: {
        title: strings(`rewards.onboarding.${obstacle}_title`),
        description: strings(`rewards.onboarding.${obstacle}_description`),
        confirmAction: isRetry
          ? {
              label: strings('rewards.onboarding.not_supported_confirm_retry'),
              onPress: () => void fetchGeoRewardsMetadata(),
              variant: 'primary',
            }
          : { label: goBack, variant: 'primary' },
        ...(isRetry && { cancelLabel: goBack, onCancel: () => navigate(WALLET.HOME) }),
      },
    });
  };

  const join = async () => {
    if (isJoining) return;
    trackRewardsButton('opt_in');
    const { RewardsController } = EngineHolder.context;
    const accounts = selectSelectedAccountGroupInternalAccounts(store.getState());
    const { optinAllowedForGeo, optinAllowedForGeoError } = store.getState().rewards;
    const isOptInSupported = RewardsController.isOptInSupported.bind(RewardsController);
    const obstacle = checkEligibility({ optinAllowedForGeo, optinAllowedForGeoError, accounts, isOptInSupported });
    if (obstacle) return showObstacle(obstacle);

    setIsJoining(true);
    setProblem(undefined);
    try {
      const referralCode = code.trim();
      const id = await RewardsController.optIn(
        accounts.filter(isOptInSupported),
        referralCode ? { referralCode } : undefined,
      );
      if (!id) throw new Error('Nobody has joined');
      dispatch(setOnboardingReferralCode(null));
      // After this, the dashboard replaces this screen.
      dispatch(setCandidateSubscriptionId(id));
    } catch (error) {
      if (isMounted.current) setProblem(handleRewardsErrorMessage(error));
    } finally {
      if (isMounted.current) setIsJoining(false);
    }
  };

  return (
    <Screen
      title={strings('rewards.title')}
      testID={ids.ONBOARDING}
      footer={
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isDisabled={check.status === 'invalid' || check.status === 'checking' || isLookingUpGeo}
          isLoading={isJoining}
          onPress={join}
          testID={ids.JOIN_BUTTON}
        >
          {strings('rewards.onboarding.join')}
        </Button>
      }
    >
      <TitleStandard title={strings('rewards.onboarding.title')} />
      <View style={tw('gap-4 py-6')}>
        {PROMISES.map(({ icon, text }) => (
          <View key={icon} style={tw('flex-row items-center gap-4')}>
            <Icon name={icon} size={IconSize.Lg} color={IconColor.IconAlternative} />
            <Text style={tw('flex-1')}>{strings(text)}</Text>
          </View>
        ))}
      </View>
      <View style={tw('gap-5')}>
        <CodeField
          label={strings('rewards.onboarding.referral_label')}
          placeholder={strings('rewards.onboarding.referral_placeholder')}
          code={code}
          onChange={changeCode}
          check={check}
          isDisabled={isJoining}
          testID={ids.REFERRAL_CODE_INPUT}
        />
        {problem ? (
          <RewardsErrorBanner
            title={strings('rewards.onboarding.join_failed')}
            description={problem}
            testID={ids.JOIN_ERROR}
          />
        ) : isUncertain ? (
          <RewardsErrorBanner
            title={strings('rewards.onboarding.member_unknown_title')}
            description={strings('rewards.onboarding.member_unknown_description')}
            confirmButtonLabel={strings('rewards.try_again')}
            onConfirm={() => dispatch(setCandidateSubscriptionId('retry'))}
          />
        ) : null}
        <RewardsLegalDisclaimer />
        <Text variant="body-sm" color={TextColor.TextAlternative}>
          {strings('rewards.onboarding.signs')}
        </Text>
      </View>
    </Screen>
  );
}
