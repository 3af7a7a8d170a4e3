import { AvatarIcon, ListItem } from '@nembra/design-system';
import { RewardClaimStatus } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { DashboardSection } from '../dashboard/sections';
import { formatPoints } from '../utils/formatUtils';
import { usePreviousSeason } from './usePreviousSeason';

/** Opens the previous season, which may have a reward to claim. */
export function PreviousSeasonSection() {
  const { navigate } = useNavigation<NavigationReference>();
  const { data } = usePreviousSeason();
  if (!data) return null;
  const { status, unlocked } = data;
  const open = unlocked.filter(({ claimStatus }) => claimStatus === RewardClaimStatus.UNCLAIMED).length;
  return (
    <DashboardSection title={strings('rewards.previous_season.title')}>
      <ListItem
        avatar={<AvatarIcon iconName="Trophy" />}
        title={status.season.name}
        description={strings(open === 1 ? 'rewards.previous_season.to_claim_one' : 'rewards.previous_season.to_claim', {
          count: open,
        })}
        value={formatPoints(status.balance.total)}
        subvalue={strings('rewards.season.points')}
        onPress={() => navigate(RouteNames.REWARDS_PREVIOUS_SEASON_VIEW)}
        testID="rewards-previous-season-row"
      />
    </DashboardSection>
  );
}
