import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { FilterType } from '../analytics';
import { ActivityScreenSelectorsIDs } from '../testIds';
import { FilterOptionSheet } from './FilterOptionSheet';
import { PERPS_ACTIVITY_FILTER_LABEL_KEY } from './typeFilter';

export const createPerpsActivityFilterNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.PERPS_ACTIVITY_FILTER,
);

export function PerpsActivityFilterSheet() {
  return (
    <FilterOptionSheet
      title={strings('activity.filters.perps_title')}
      filterType={FilterType.Perps}
      options={Object.entries(PERPS_ACTIVITY_FILTER_LABEL_KEY).map(([value, key]) => ({ value, label: strings(key) }))}
      testID={ActivityScreenSelectorsIDs.PERPS_FILTER_SHEET}
      optionTestIdPrefix={ActivityScreenSelectorsIDs.PERPS_FILTER_OPTION_PREFIX}
    />
  );
}
