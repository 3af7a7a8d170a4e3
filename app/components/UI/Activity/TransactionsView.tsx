import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectIsActivityRedesignEnabled } from '~/selectors/featureFlagController/activityRedesign';
import { useParams } from '~/util/navigation/navUtils';
import { ActivityView } from './ActivityView';
import type { ActivityViewParams } from './activityViewParams';
import { ActivityScreenEntryPoint, ActivityScreenInteractionType, trackActivityScreenViewed } from './analytics';
import { OlderActivityView } from './older/OlderActivityView';

/** The activity in the look that the flags ask for; without them, in the older one. */
export function TransactionsView() {
  const { entryPoint = ActivityScreenEntryPoint.BottomNavClick } = useParams<ActivityViewParams>();
  const isNewer = useSelector(selectIsActivityRedesignEnabled);

  useFocusEffect(
    useCallback(() => {
      trackActivityScreenViewed({
        entry_point: entryPoint,
        interaction_type: ActivityScreenInteractionType.Navigation,
      });
    }, [entryPoint]),
  );

  return isNewer ? <ActivityView /> : <OlderActivityView />;
}
