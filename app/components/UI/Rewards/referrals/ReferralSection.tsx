import { AvatarIcon, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { DashboardSection } from '../dashboard/sections';
import { useReferralDetails } from '../hooks/useReferralDetails';

/** Opens the member's own code, and the field for the codes of others. */
export function ReferralSection() {
  const { navigate } = useNavigation<NavigationReference>();
  useReferralDetails();
  const { referralCode, refereeCount } = useSelector(({ rewards }: RootState) => rewards);
  return (
    <DashboardSection title={strings('rewards.referral.section')}>
      <ListItem
        avatar={<AvatarIcon iconName="People" />}
        title={strings('rewards.referral.title')}
        description={
          referralCode
            ? strings('rewards.referral.own_code', { code: referralCode })
            : strings('rewards.referral.enter')
        }
        value={refereeCount ? `${refereeCount}` : undefined}
        subvalue={refereeCount ? strings('rewards.referral.friends') : undefined}
        onPress={() => navigate(RouteNames.REWARDS_REFERRAL_VIEW)}
        testID="rewards-referral-row"
      />
    </DashboardSection>
  );
}
