import {
  Button,
  ButtonSize,
  CopyButton,
  Figure,
  Screen,
  Skeleton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import { share } from '~/platform/share';
import type { RootState } from '~/store/types';
import { ClipboardHelper } from '~/util/clipboard';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { SectionFailure } from '../dashboard/sections';
import { useReferralDetails } from '../hooks/useReferralDetails';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { RewardsReferralCodeTag } from '../parts/RewardsReferralCodeTag';
import { trackRewardsButton } from '../utils/trackRewardsButton';
import { CodeEntry } from './CodeEntry';
import { ReferralInfoSection } from './ReferralInfoSection';

type Params = NonNullable<RouteParams[typeof RouteNames.REWARDS_REFERRAL_VIEW]>;

/** Shows the member's own code for sharing, and a field for the codes of others. */
export function RewardsReferralView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { code: linkedCode } = useParams<Params>();
  const { refetch } = useReferralDetails();
  const { referralCode, refereeCount, referredByCode, referralDetailsError } = useSelector(
    ({ rewards }: RootState) => rewards,
  );
  useTrackRewardsPageView({ page_type: 'referral' });

  const shareCode = () => {
    trackRewardsButton('share_referral_code');
    const url = `https://${buildSettings.universalLinkHost}/rewards?referral=${encodeURIComponent(referralCode ?? '')}`;
    const text = strings('rewards.referral.share_text', { code: referralCode ?? '', url });
    share.text(text).catch((error) => AppLogger.error(error, 'A referral code could not be shared'));
  };

  return (
    <Screen
      title={strings('rewards.referral.title')}
      onBack={goBack}
      testID="rewards-referral-view"
      footer={
        referralCode ? (
          <Button size={ButtonSize.Lg} isFullWidth startIconName="Share" onPress={shareCode}>
            {strings('rewards.referral.share')}
          </Button>
        ) : undefined
      }
    >
      <View style={tw('gap-8')}>
        {referralCode ? (
          <View style={tw('gap-2')}>
            <View style={tw('flex-row items-center gap-2')}>
              <View style={tw('shrink')}>
                <Figure amount={referralCode} hasQuietDecimals={false} testID="rewards-referral-code" />
              </View>
              <CopyButton
                copyText={referralCode}
                onCopy={ClipboardHelper.setString}
                accessibilityLabel={strings('rewards.referral.copy')}
              />
            </View>
            <Text color={TextColor.TextAlternative} testID="rewards-referee-count">
              {strings(refereeCount === 1 ? 'rewards.referral.joined_one' : 'rewards.referral.joined', {
                count: refereeCount ?? 0,
              })}
            </Text>
          </View>
        ) : referralDetailsError ? (
          <SectionFailure onRetry={refetch} />
        ) : (
          <Skeleton height={64} width={220} />
        )}
        <ReferralInfoSection />
        {referredByCode ? (
          <View style={tw('gap-2')}>
            <Text color={TextColor.TextAlternative}>{strings('rewards.referral.referred_by')}</Text>
            <RewardsReferralCodeTag referralCode={referredByCode} />
          </View>
        ) : referralCode ? (
          <CodeEntry key={linkedCode} kind="referral" initialCode={linkedCode} onApplied={refetch} />
        ) : null}
        <CodeEntry kind="bonus" onApplied={refetch} />
      </View>
    </Screen>
  );
}
