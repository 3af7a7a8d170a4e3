import { type ActivityItem, type GroupedActivityListItem, groupActivityListItems } from '@nembra/activity-formatting';
import { type ComponentType, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectIsActivityRedesignEnabled } from '~/selectors/featureFlagController/activityRedesign';
import type { RootState } from '~/store/types';
import { ActivityListDateHeader } from '../list/ActivityListDateHeader';
import { arrangeByTime } from './arrangeByTime';
import { ImportDateRow } from './ImportDateRow';
import { TransactionTimeLine } from './TransactionTimeLine';

export type ActivityListLook = {
  arrange(items: readonly ActivityItem[]): GroupedActivityListItem[];
  DateHeader: ComponentType<{ timestamp: number }>;
  /** Shown above the row of each item. */
  TimeLine?: ComponentType<{ item: ActivityItem; index: number }>;
};

const BY_DAY: ActivityListLook = { arrange: groupActivityListItems, DateHeader: ActivityListDateHeader };

const selectImportTime = (state: RootState) =>
  selectSelectedAccountGroupEvmInternalAccount(state)?.metadata.importTime ?? 0;

/** The layout of the list: the newer one has a heading for each day, the older one the time of each item. */
export function useListLook(): ActivityListLook {
  const isNewer = useSelector(selectIsActivityRedesignEnabled);
  const importTime = useSelector(selectImportTime);
  return useMemo(
    () =>
      isNewer
        ? BY_DAY
        : {
            arrange: (items) => arrangeByTime(items, importTime),
            DateHeader: ImportDateRow,
            TimeLine: TransactionTimeLine,
          },
    [isNewer, importTime],
  );
}
