import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { FilterType } from '../analytics';
import { ActivityScreenSelectorsIDs } from '../testIds';
import { FilterOptionSheet } from './FilterOptionSheet';
import { ACTIVITY_TYPE_FILTER_LABEL_KEY } from './typeFilter';

export const createActivityTypeFilterNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.ACTIVITY_TYPE_FILTER,
);

export function ActivityTypeFilterSheet() {
  return (
    <FilterOptionSheet
      title={strings('activity.filters.type_title')}
      filterType={FilterType.Type}
      options={Object.entries(ACTIVITY_TYPE_FILTER_LABEL_KEY).map(([value, key]) => ({ value, label: strings(key) }))}
      testID={ActivityScreenSelectorsIDs.TYPE_FILTER_SHEET}
      optionTestIdPrefix={ActivityScreenSelectorsIDs.TYPE_FILTER_OPTION_PREFIX}
    />
  );
}
