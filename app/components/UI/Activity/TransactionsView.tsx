import { Screen } from '@nembra/design-system';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import {
  selectIsActivityLookKnown,
  selectIsActivityRedesignEnabled,
} from '~/selectors/featureFlagController/activityRedesign';
import { useParams } from '~/util/navigation/navUtils';
import { ActivityHeader } from './ActivityHeader';
import { ActivityView } from './ActivityView';
import type { ActivityViewParams } from './activityViewParams';
import { ActivityScreenEntryPoint, ActivityScreenInteractionType, trackActivityScreenViewed } from './analytics';
import { ActivityListSkeleton } from './list/ActivityListSkeleton';
import { OlderActivityView } from './older/OlderActivityView';
import { ActivityListSelectorsIDs, ActivityScreenSelectorsIDs } from './testIds';

/** The activity in the layout that the feature flags select; the older one by default. */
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

  if (!useIsLookKnown()) return <FirstLook />;
  return isNewer ? <ActivityView /> : <OlderActivityView />;
}

const LONGEST_WAIT_MS = 3 * SECOND;

/** Waits for the feature flags, or the older list would appear first and then change under the user's finger. */
function useIsLookKnown(): boolean {
  const isHeard = useSelector(selectIsActivityLookKnown);
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    if (isHeard) return;
    const timer = setTimeout(() => setOver(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isHeard]);
  return isHeard || isOver;
}

function FirstLook() {
  return (
    <Screen
      testID={ActivityScreenSelectorsIDs.SAFE_AREA_VIEW}
      header={<ActivityHeader />}
      isScrollable={false}
      hasGutter={false}
    >
      <ActivityListSkeleton rows={5} testID={ActivityListSelectorsIDs.LOADING_INDICATOR} />
    </Screen>
  );
}
