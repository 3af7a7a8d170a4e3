import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { DashboardSection } from '../dashboard/sections';
import { PointsEventRow } from './PointsEventRow';
import { usePointsEvents } from './usePointsEvents';

const SHOWN = 3;

/** Shows the latest events that have earned points. */
export function ActivitySection({ seasonId }: { seasonId: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const activityTypes = useSelector(({ rewards }: RootState) => rewards.seasonActivityTypes);
  const { items } = usePointsEvents(seasonId);
  if (items.length === 0) return null;
  return (
    <DashboardSection
      title={strings('rewards.activity.title')}
      onViewAll={() => navigate(RouteNames.REWARDS_ACTIVITY_VIEW)}
      testID="rewards-activity-section"
    >
      {items.slice(0, SHOWN).map((event) => (
        <PointsEventRow key={event.id} event={event} activityTypes={activityTypes} />
      ))}
    </DashboardSection>
  );
}
