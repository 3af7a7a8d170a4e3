import { HeaderRoot, Screen } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { useSeasonStatus } from '../hooks/useSeasonStatus';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { SeasonStatus } from './SeasonStatus';

/** What a member has, can claim and can do. */
export function RewardsDashboard() {
  const season = useSeasonStatus();
  useTrackRewardsPageView({ page_type: 'dashboard' });
  return (
    <Screen testID={ids.DASHBOARD} header={<HeaderRoot title={strings('rewards.title')} />}>
      <SeasonStatus {...season} />
    </Screen>
  );
}
